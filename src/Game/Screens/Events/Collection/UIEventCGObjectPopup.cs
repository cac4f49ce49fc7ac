/*
 * Shows one found piece of an event's collection and offers the way to the whole collection.
 * SetData picks the frame that fits the piece and keeps the event's id and the callback, which the
 * move button reads only when it is tapped.
 */
namespace Zorv.Screens;

/// <summary>A picture or a keepsake that the player has just found.</summary>
public sealed class UIEventCGObjectPopup : UIBase
{
    [Bind] public ZorvButton closeButton = null!, eventCollectionMoveButton = null!;
    [Bind] public Picture cgHorizonTexture = null!, cgVerticalTexture = null!, objectTexture = null!;

    private long eventContentId;
    private Action? moveUIEventContentCollectionCallback;

    protected override void OnCreate()
    {
        base.OnCreate();
        closeButton.onClick.Add(OnBack);
        eventCollectionMoveButton.onClick.Add(() =>
        {
            // This popup closes before the collection is asked for. The callback comes last and
            // doesn't wait for the collection to finish opening.
            UIManager.Instance.Close(this);
            UIEventCollection.OpenEventCollection(eventContentId, false);
            moveUIEventContentCollectionCallback?.Invoke();
        });
    }

    /// <summary>The action runs when the player goes on to the collection.</summary>
    public void SetData(EventContentCollectionInfo collectionInfo, Action? moveUIEventContentCollectionCallback)
    {
        eventContentId = collectionInfo.EventContentId;
        this.moveUIEventContentCollectionCallback = moveUIEventContentCollectionCallback;
        // Being an object outranks the orientation, which only counts for pictures.
        var frame = collectionInfo.IsObject ? objectTexture : collectionInfo.IsHorizon ? cgHorizonTexture : cgVerticalTexture;
        // All three are switched, so a frame from an earlier call can't stay visible.
        foreach (var picture in new[] { cgHorizonTexture, cgVerticalTexture, objectTexture })
            picture.SceneObject.SetActive(picture == frame);
        UIService.SetUITexture(frame, collectionInfo.ThumbResource, "");
    }

    public override void SampleLoading()
    {
        if (SampleEvent.Season(EventContentType.Collection) is EventContentSeasonInfo season
            && DataManager.Need<EventContentData>().TryGetCollectionInfos(season.EventContentId, out var pictures))
            SetData(pictures[0], null);
    }
}
