/*
 * Shows the clues of one season as a board of pieces that sit in the screen's own hierarchy, each
 * tied to a clue by its uniqueId. SetData has to hand over the season before Co_Loading runs, for
 * that is where the pieces are filled. Once the opening animation is over, the board unlocks its
 * new pieces in turn, and CoUnlock enters each in the client's save data, so that it no longer
 * counts as new. A click on a found piece opens the popup with the larger picture and the texts.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>A board of what an investigation has brought to light.</summary>
public sealed class UISpecialOperationCollection : UIBase
{
    private EventContentSeasonInfo seasonInfo = null!;

    /// <summary>
    /// Searches the hierarchy at each read and takes inactive pieces too, so hidden ones are filled
    /// as well.
    /// </summary>
    private List<UISpecialOperationCollectionObject> Objects => GetComponentsInChildren<UISpecialOperationCollectionObject>(includeInactive: true);

    public void SetData(EventContentSeasonInfo seasonInfo) => this.seasonInfo = seasonInfo;

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        if (seasonInfo == null)
            yield break;
        foreach (var piece in Objects)
            piece.SetData(seasonInfo.EventContentId);
    }

    public override void InitOpenSequence()
    {
        base.InitOpenSequence();
        Sequencer.AddTrack(() => StartRoutine(Co_ShowUnlockCollectionObjects()));
    }

    private IEnumerator Co_ShowUnlockCollectionObjects()
    {
        // Waits frame by frame, so that no unlock plays while the screen is still opening.
        while (!IsAnimationEnd)
            yield return null;
        // The set of new pieces is fixed before the first unlock. Yielding each CoUnlock makes a
        // piece wait until the one before it has finished.
        foreach (var piece in Objects.Where(static piece => piece.IsNew).ToList())
            yield return piece.CoUnlock();
    }

    public override void SampleLoading()
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.Collection, SampleEvent.Operation) is not EventContentSeasonInfo season)
            return;
        SampleEvent.FillPictures(season.EventContentId);
        SetData(season);
    }
}

public sealed class UISpecialOperationCollectionObject : Behaviour
{
    [Authored] public long uniqueId;
    [Bind] public SceneObject ableObject = null!, disableObject = null!;
    [Bind] public Sprite ableEmblem = null!, disableEmblem = null!;
    [Bind] public Picture collectionIcon = null!;
    [Bind] public Label collectionName = null!;
    [Bind] public ZorvButton collectionButton = null!;

    /// <summary>The unlocked look breaks through the locked one.</summary>
    [Bind] public ClipPlayer collectionObjectAnimation = null!;

    private EventContentCollectionInfo? info;
    private long eventContentId;
    /// <summary>
    /// Set by SetData alone: true when the clue is in the season's table and also in the account's
    /// list.
    /// </summary>
    private bool isOpened;

    private static OpenedEventContentCollection Seen => ClientSaveDataRepository.Instance.Get<OpenedEventContentCollection>();

    /// <summary>Found, but not shown yet.</summary>
    public bool IsNew => isOpened && !Seen.Contains(eventContentId, uniqueId);

    protected override void OnCreate() => collectionButton.onClick.Add(() =>
    {
        // Reads the fields at the click, so the handler can be added once, before any data has
        // come.
        if (isOpened && info != null)
            UIManager.Instance.OpenAsync<UISpecialOperationCollectionPopup>(popup => popup.SetData(info));
    });

    public void SetData(long eventContentId)
    {
        this.eventContentId = eventContentId;
        // Null when the season has no clues or none with this uniqueId. The piece then stays
        // locked and keeps its pictures and name.
        info = DataManager.Need<EventContentData>().TryGetCollectionInfos(eventContentId, out var infos)
            ? infos.Find(piece => piece.Id == uniqueId) : null;
        isOpened = info != null && ZorvAccount.Instance.EventContentCollection.GetCollectionList(eventContentId)?
            .Exists(piece => piece.UniqueId == uniqueId) == true;
        // A found clue that is still new starts in the locked look, so that CoUnlock has something
        // to break: able off, disable on. Once it was seen, it is the other way round.
        ableObject.SetActive(isOpened && !IsNew);
        disableObject.SetActive(!isOpened || IsNew);
        if (info == null)
            return;
        ableEmblem.SpriteName = info.EmblemResource;
        disableEmblem.SpriteName = info.EmblemResource;
        collectionName.Text = DataManager.Need<LocalizeEtcData>().GetName(info.LocalizeEtcId);
        UIService.SetUITexture(collectionIcon, info.ThumbResource, "");
    }

    public IEnumerator CoUnlock()
    {
        var seen = Seen;
        // Saved before the clip plays, so leaving the screen halfway doesn't bring the same unlock
        // back.
        seen.Add(eventContentId, uniqueId);
        seen.Save();
        // Both looks are active during the clip, and the locked one goes only after it. The player
        // needs at least one clip, as the first is taken.
        ableObject.SetActive(true);
        yield return Utility.Play(collectionObjectAnimation, collectionObjectAnimation.Clips[0].Name, false, null);
        disableObject.SetActive(false);
    }
}

public sealed class UISpecialOperationCollectionPopup : UIBase
{
    [Bind] public Sprite emblemIcon = null!;
    [Bind] public Picture collectionIcon = null!;
    [Bind] public Label collectionName = null!, collectionSubName = null!, collectionDescription = null!;

    public void SetData(EventContentCollectionInfo info)
    {
        emblemIcon.SpriteName = info.EmblemResource;
        // Takes FullResource, where a piece on the board takes ThumbResource.
        UIService.SetUITexture(collectionIcon, info.FullResource, "");
        collectionName.Text = DataManager.Need<LocalizeEtcData>().GetName(info.LocalizeEtcId);
        collectionSubName.Text = ScreenLooks.Localize(info.SubNameLocalizeCodeId);
        collectionDescription.Text = DataManager.Need<LocalizeEtcData>().GetDescription(info.LocalizeEtcId);
    }

    public override void SampleLoading()
    {
        if (SampleEvent.Season(EventContentType.Collection, SampleEvent.Operation) is EventContentSeasonInfo season
            && DataManager.Need<EventContentData>().TryGetCollectionInfos(season.EventContentId, out var pieces))
            SetData(pieces[0]);
    }
}
