/*
 * Shows the pieces of an event's collection and uncovers newly found ones in front of the player.
 * OpenEventCollection hands over the season before loading, Co_Loading fetches the player's list
 * if it is missing, and OnOpened then gives each piece its state. The tracks of the open sequence
 * rely on that state to find what is new. A tapped picture plays its way in, shows the detail
 * popup and plays back once the popup is switched off. The subclasses stand for single events, and
 * one of them adds a track of its own.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>The pictures that an event has to collect. Each event arranges them in its own way, with a class and a template of its own.</summary>
public abstract class UIEventCollection : UIBase
{
    /// <summary>
    /// In seconds; a spring that doesn't settle by then no longer holds up the unlocking.
    /// </summary>
    private const float LongestScroll = 2;

    [Bind] public UIEventCollectionPhotoDetailPopup photoDetailPopup = null!;

    /// <summary>Where not all fits on the screen.</summary>
    [Bind(Optional = true)] public ScrollView? bgScrollView;

    protected readonly List<UIEventCollectionCGObject> cgObjects = [];
    private readonly List<UIEventCollectionBGObject> bgObjects = [];
    private EventContentSeasonInfo seasonInfo = null!;
    private bool forceOpen;

    /// <summary>With `forceOpen` all can be looked at, and nothing is noted.</summary>
    public static void OpenEventCollection(long eventContentId, bool forceOpen)
    {
        // The template is named after the original event, so reruns share it: original id 808
        // opens UIEventCollection_808. Without a collection season nothing opens.
        if (DataManager.Need<EventContentData>().TryGetSeasonInfo(eventContentId, EventContentType.Collection, out var season))
            UIManager.Instance.OpenAsync<UIEventCollection>(beforeLoading: screen => screen.SetData(season, forceOpen),
                name: $"{nameof(UIEventCollection)}_{season.OriginalEventContentId}");
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        // Inactive pieces are included, as they need their state too when the screen opens.
        bgObjects.AddRange(GetComponentsInChildren<UIEventCollectionBGObject>(includeInactive: true));
        cgObjects.AddRange(GetComponentsInChildren<UIEventCollectionCGObject>(includeInactive: true));
        foreach (var picture in cgObjects)
            picture.Focused += OnCGObjectFocused;
    }

    public void SetData(EventContentSeasonInfo seasonInfo, bool forceOpen)
    {
        this.seasonInfo = seasonInfo;
        this.forceOpen = forceOpen;
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // Null means that the list was never fetched; an empty list is an answer and isn't asked
        // for again. It has to be there before OnOpened, where the pieces look themselves up in
        // it.
        if (seasonInfo != null && ZorvAccount.Instance.EventContentCollection.GetCollectionList(seasonInfo.EventContentId) == null)
            yield return ZorvAccount.Instance.EventContentCollection.Co_RequestEventContentCollectionList(seasonInfo.EventContentId);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        photoDetailPopup.SceneObject.SetActive(false);
        bgScrollView?.ResetPosition();
        if (seasonInfo == null)
            return;
        // Decides for each piece whether it is new, so it must run before the unlock tracks look.
        foreach (var piece in bgObjects.Concat<UIEventCollectionObject>(cgObjects))
            piece.SetData(seasonInfo.EventContentId, forceOpen);
    }

    public override void InitOpenSequence()
    {
        base.InitOpenSequence();
        SetOpenSequence();
    }

    protected virtual void SetOpenSequence()
    {
        Sequencer.AddTrack(() => StartRoutine(Co_ShowUnlockCgObjects()));
        Sequencer.AddTrack(() => StartRoutine(Co_ShowUnlockBgObjects()));
    }

    private IEnumerator Co_ShowUnlockCgObjects()
    {
        while (!IsAnimationEnd)
            yield return null;
        // Copied into a list before anything plays, because IsNew turns false as each animation
        // ends and the wait has to watch the same pieces throughout.
        yield return Co_Unlock([.. cgObjects.Where(static picture => picture.IsNew)]);
    }

    /// <summary>The player is taken to the one that was found last.</summary>
    private IEnumerator Co_ShowUnlockBgObjects()
    {
        // Under forceOpen, or without a season, no piece is new. The early exit thus also keeps a
        // null seasonInfo from being read below.
        var added = bgObjects.FindAll(static ground => ground.IsNew);
        if (added.Count == 0)
            yield break;
        var found = ZorvAccount.Instance.EventContentCollection.GetCollectionList(seasonInfo.EventContentId) ?? [];
        // Of two new places found on day one and day three, the view goes to the second. It
        // scrolls before the unlocking, so that the player is there when it starts; both are then
        // uncovered together.
        if (found.Where(piece => added.Exists(ground => ground.uniqueId == piece.UniqueId)).MaxBy(static piece => piece.ReceiveDate)
            is EventContentCollectionDB latest)
            yield return Co_SetScrollPosition(added.Find(ground => ground.uniqueId == latest.UniqueId)!);
        yield return Co_Unlock(added);
    }

    private static IEnumerator Co_Unlock(IReadOnlyCollection<UIEventCollectionObject> added)
    {
        // All start at once and are waited for together. A piece that is inactive, or becomes so
        // meanwhile, isn't waited for, so it can't block the screen.
        foreach (var piece in added)
            piece.PlayUnlockAnimation();
        while (added.Any(static piece => piece is { IsUnlockAnimationSeen: false, ActiveAndEnabled: true }))
            yield return null;
    }

    private IEnumerator Co_SetScrollPosition(UIEventCollectionBGObject ground)
    {
        if (bgScrollView == null)
            yield break;
        var (region, view) = (bgScrollView.Panel.FinalRegion, bgScrollView.Transform);
        // Brought into the scroll view's own space, where the visible region is measured too.
        var anchor = view.ToLocal(ground.scrollAnchorPosition.ToWorld(Vector3.Zero)).X;
        // The smallest shift that brings the anchor to the nearer edge. With a region from -500 to
        // 500, an anchor at 700 gives -200, one at -650 gives 150, and one at 100 gives 0 and no
        // scroll.
        var way = anchor > region.Right ? region.Right - anchor : anchor < region.Left ? region.Left - anchor : 0;
        if (way == 0)
            yield break;
        var place = view.LocalPosition;
        bgScrollView.SpringTo(new Vector3(MathF.Round(place.X + way), MathF.Round(place.Y), MathF.Round(place.Z)), 10);
        for (var waited = 0f; bgScrollView.IsSpringing && waited < LongestScroll; waited += Time.Delta)
            yield return null;
    }

    /// <summary>A picture that is looked at closes first.</summary>
    public override void OnBack()
    {
        // Switching the popup off is also what lets Co_ShowPhotoDetail go on to its closing
        // animation.
        if (photoDetailPopup.SceneObject.ActiveSelf)
            photoDetailPopup.SceneObject.SetActive(false);
        else
            base.OnBack();
    }

    private void OnCGObjectFocused(UIEventCollectionCGObject picture)
    {
        // A picture without an entry in the event's data ignores the tap.
        if (DataManager.Need<EventContentData>().TryGetCollectionInfos(seasonInfo.EventContentId, out var infos)
            && infos.Find(info => info.Id == picture.uniqueId) is EventContentCollectionInfo info)
            StartRoutine(Co_ShowPhotoDetail(picture, info));
    }

    private IEnumerator Co_ShowPhotoDetail(UIEventCollectionCGObject picture, EventContentCollectionInfo info)
    {
        // Filled while still hidden, so that it appears complete after the animation.
        photoDetailPopup.SetData(info.FullResource, info.LocalizeEtcId, picture.orientation);
        // Input is held only while the picture moves. The hold has to end before the popup shows,
        // or the player couldn't close it.
        using (InputProtecter.Hold(InputLayer.Animation))
            yield return picture.Co_PlayInOutAnimation(false);
        photoDetailPopup.SceneObject.SetActive(true);
        // The popup's active flag is the only signal: its button, its cover and OnBack all just
        // switch it off.
        while (photoDetailPopup.SceneObject.ActiveSelf)
            yield return null;
        using (InputProtecter.Hold(InputLayer.Animation))
            yield return picture.Co_PlayInOutAnimation(true);
    }

    public override void SampleLoading()
    {
        SampleAccount.Fill();
        // The event's id is the last part of the name, so UIEventCollection_808 gives 808. A name
        // that doesn't end in a number makes the parse throw.
        if (SampleEvent.Season(EventContentType.Collection, long.Parse(Name.Split('_')[^1], CultureInfo.InvariantCulture))
            is not EventContentSeasonInfo season)
            return;
        SampleEvent.FillPictures(season.EventContentId);
        SetData(season, false);
    }
}

/// <summary>The lantern fair's wall of lights.</summary>
public sealed class UIEventCollection_818 : UIEventCollection;

/// <summary>The photos of a race on a line. They sway once the player has seen what is new.</summary>
public sealed class UIEventCollection_808 : UIEventCollection
{
    /// <summary>The group of the tweens that sway; others belong to single photos.</summary>
    private const int Swaying = 1;

    private List<Tween> cgTweenerList = [];

    protected override void OnCreate()
    {
        base.OnCreate();
        // Needs the pictures that the base method has just gathered; before it the list would stay
        // empty.
        cgTweenerList = [.. cgObjects.SelectMany(static picture => picture.GetComponentsInChildren<Tween>(includeInactive: true))
            .Where(static tween => tween.Group == Swaying)];
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // Puts the photos back to their starting pose each time, so that they hang still until the
        // last track sets them swaying.
        foreach (var tween in cgTweenerList)
        {
            tween.Stop();
            tween.ResetToBeginning();
        }
    }

    protected override void SetOpenSequence()
    {
        // The base tracks go in first, so that the swaying is added behind the unlocking.
        base.SetOpenSequence();
        Sequencer.AddTrack(() => StartRoutine(Co_EnableCGTweener()));
    }

    private IEnumerator Co_EnableCGTweener()
    {
        while (!IsAnimationEnd)
            yield return null;
        foreach (var tween in cgTweenerList)
            tween.PlayForward();
    }
}

/// <summary>A picture in full size.</summary>
public sealed class UIEventCollectionPhotoDetailPopup : Behaviour
{
    [Bind] public ZorvButton closeButton = null!;
    [Bind] public Picture cgLandscapeTexture = null!, cgPortraitTexture = null!;
    [Bind] public SceneObject photoCover = null!, cgTextRoot = null!;
    [Bind] public Label cgTitleLabel = null!, cgDescriptionLabel = null!;

    protected override void OnCreate()
    {
        closeButton.onClick.Add(Close);
        photoCover.AddComponent<TouchListener>().Clicked += Close;
    }

    private void Close() => SceneObject.SetActive(false);

    /// <summary>Without texts it fills the frame alone.</summary>
    public void SetData(string fileName, uint localizeEtcId, UIEventCollectionCGObject.CGOrientation orientation)
    {
        // Only one of the two frames is shown and given the texture; orientation comes from the
        // tapped piece, not from the image.
        var isWide = orientation == UIEventCollectionCGObject.CGOrientation.Landscape;
        cgLandscapeTexture.SceneObject.SetActive(isWide);
        cgPortraitTexture.SceneObject.SetActive(!isWide);
        UIService.SetUITexture(isWide ? cgLandscapeTexture : cgPortraitTexture, fileName, "");
        // Id 0 stands for no texts: the text root is hidden, and the labels are emptied without a
        // lookup.
        cgTextRoot.SetActive(localizeEtcId != 0);
        var texts = DataManager.Need<LocalizeEtcData>();
        cgTitleLabel.Text = localizeEtcId == 0 ? "" : texts.GetName(localizeEtcId);
        cgDescriptionLabel.Text = localizeEtcId == 0 ? "" : texts.GetDescription(localizeEtcId);
    }
}
