using System.Collections;

namespace Zorv.Screens;

/// <summary>The pictures that an event has to collect. Each event arranges them in its own way, with a class and a template of its own.</summary>
public abstract class UIEventCollection : UIBase
{
    [Bind] public UIEventCollectionPhotoDetailPopup photoDetailPopup = null!;

    private readonly List<UIEventCollectionCGObject> cgObjects = [];
    private EventContentSeasonInfo seasonInfo = null!;
    private bool forceOpen;

    /// <summary>With `forceOpen` all can be looked at, and nothing is noted.</summary>
    public static void OpenEventCollection(long eventContentId, bool forceOpen)
    {
        if (DataManager.Need<EventContentData>().TryGetSeasonInfo(eventContentId, EventContentType.Collection, out var season))
            UIManager.Instance.OpenAsync<UIEventCollection>(beforeLoading: screen => screen.SetData(season, forceOpen),
                name: $"{nameof(UIEventCollection)}_{season.OriginalEventContentId}");
    }

    protected override void OnCreate()
    {
        base.OnCreate();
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
        if (seasonInfo != null && ZorvAccount.Instance.EventContentCollection.GetCollectionList(seasonInfo.EventContentId) == null)
            yield return ZorvAccount.Instance.EventContentCollection.Co_RequestEventContentCollectionList(seasonInfo.EventContentId);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        photoDetailPopup.SceneObject.SetActive(false);
        if (seasonInfo == null)
            return;
        foreach (var picture in cgObjects)
            picture.SetData(seasonInfo.EventContentId, forceOpen);
    }

    public override void InitOpenSequence()
    {
        base.InitOpenSequence();
        Sequencer.AddTrack(() => StartRoutine(Co_ShowUnlockCgObjects()));
    }

    private IEnumerator Co_ShowUnlockCgObjects()
    {
        while (!IsAnimationEnd)
            yield return null;
        var added = cgObjects.FindAll(static picture => picture is { IsOpened: true, IsUnlockAnimationSeen: false });
        foreach (var picture in added)
            picture.PlayUnlockAnimation();
        while (added.Exists(static picture => picture is { IsUnlockAnimationSeen: false, ActiveAndEnabled: true }))
            yield return null;
    }

    /// <summary>A picture that is looked at closes first.</summary>
    public override void OnBack()
    {
        if (photoDetailPopup.SceneObject.ActiveSelf)
            photoDetailPopup.SceneObject.SetActive(false);
        else
            base.OnBack();
    }

    private void OnCGObjectFocused(UIEventCollectionCGObject picture)
    {
        if (DataManager.Need<EventContentData>().TryGetCollectionInfos(seasonInfo.EventContentId, out var infos)
            && infos.Find(info => info.Id == picture.uniqueId) is EventContentCollectionInfo info)
            StartRoutine(Co_ShowPhotoDetail(picture, info));
    }

    private IEnumerator Co_ShowPhotoDetail(UIEventCollectionCGObject picture, EventContentCollectionInfo info)
    {
        photoDetailPopup.SetData(info.FullResource, info.LocalizeEtcId, picture.orientation);
        using (InputProtecter.Hold(InputLayer.Animation))
            yield return picture.Co_PlayInOutAnimation(false);
        photoDetailPopup.SceneObject.SetActive(true);
        while (photoDetailPopup.SceneObject.ActiveSelf)
            yield return null;
        using (InputProtecter.Hold(InputLayer.Animation))
            yield return picture.Co_PlayInOutAnimation(true);
    }

    public override void SampleLoading()
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.Collection) is not EventContentSeasonInfo season)
            return;
        SampleEvent.FillPictures(season.EventContentId);
        SetData(season, false);
    }
}

/// <summary>The lantern fair's wall of lights.</summary>
public sealed class UIEventCollection_818 : UIEventCollection;

/// <summary>One picture on the wall, dark until it is found.</summary>
public sealed class UIEventCollectionCGObject : Behaviour
{
    public enum CGOrientation
    {
        Landscape = 0,
        Portrait = 1,
    }

    /// <summary>The picture's id, the same in each run of its event.</summary>
    [Authored] public long uniqueId;
    [Authored] public CGOrientation orientation;
    [Bind] public SceneObject thumbnailRoot = null!, lockedRoot = null!;
    [Bind] public Picture thumbnail = null!;
    [Bind] public ZorvButton focusButton = null!;
    [Bind(Optional = true)] public ClipPlayer? cgAnimation;

    private long eventContentId;

    public event Action<UIEventCollectionCGObject>? Focused;

    public bool IsOpened { get; private set; }

    /// <summary>The player has seen how it was found.</summary>
    public bool IsUnlockAnimationSeen { get; private set; }

    private static OpenedEventContentCollection Seen => ClientSaveDataRepository.Instance.Get<OpenedEventContentCollection>();

    protected override void OnCreate() => focusButton.onClick.Add(() =>
    {
        if (IsOpened)
            Focused?.Invoke(this);
    });

    public void SetData(long eventContentId, bool forceOpen)
    {
        this.eventContentId = eventContentId;
        IsOpened = forceOpen || ZorvAccount.Instance.EventContentCollection.GetCollectionList(eventContentId)?
            .Exists(piece => piece.UniqueId == uniqueId) == true;
        IsUnlockAnimationSeen = forceOpen || IsOpened && Seen.Contains(eventContentId, uniqueId);
        thumbnailRoot.SetActive(IsUnlockAnimationSeen);
        lockedRoot.SetActive(!IsUnlockAnimationSeen);
        if (DataManager.Need<EventContentData>().TryGetCollectionInfos(eventContentId, out var infos))
            UIService.SetUITexture(thumbnail, infos.Find(info => info.Id == uniqueId)?.ThumbResource, "");
    }

    /// <summary>Noted before, so that one that is interrupted isn't shown again.</summary>
    public void PlayUnlockAnimation()
    {
        Seen.Add(eventContentId, uniqueId);
        Seen.Save();
        thumbnailRoot.SetActive(true);
        if (ActiveAndEnabled)
            StartRoutine(Co_PlayUnlockAnimation());
        else
            IsUnlockAnimationSeen = true;
    }

    private IEnumerator Co_PlayUnlockAnimation()
    {
        yield return Co_Play(1, false);
        lockedRoot.SetActive(false);
        IsUnlockAnimationSeen = true;
    }

    public IEnumerator Co_PlayInOutAnimation(bool reverse) => Co_Play(0, reverse);

    private IEnumerator Co_Play(int clipIndex, bool reverse)
    {
        if (cgAnimation == null || cgAnimation.Clips.ElementAtOrDefault(clipIndex) is not AnimationClip clip)
            yield break;
        yield return reverse ? Utility.ReverseNonTimeScale(cgAnimation, clip, null) : Utility.Play(cgAnimation, clip.Name, false, null);
    }
}

/// <summary>A picture in full size.</summary>
public sealed class UIEventCollectionPhotoDetailPopup : Behaviour
{
    [Bind] public ZorvButton closeButton = null!;
    [Bind] public Picture cgLandscapeTexture = null!, cgPortraitTexture = null!;
    [Bind] public SceneObject cgTextRoot = null!;
    [Bind] public Label cgTitleLabel = null!, cgDescriptionLabel = null!;

    protected override void OnCreate() => closeButton.onClick.Add(() => SceneObject.SetActive(false));

    /// <summary>Without texts it fills the frame alone.</summary>
    public void SetData(string fileName, uint localizeEtcId, UIEventCollectionCGObject.CGOrientation orientation)
    {
        var isWide = orientation == UIEventCollectionCGObject.CGOrientation.Landscape;
        cgLandscapeTexture.SceneObject.SetActive(isWide);
        cgPortraitTexture.SceneObject.SetActive(!isWide);
        UIService.SetUITexture(isWide ? cgLandscapeTexture : cgPortraitTexture, fileName, "");
        cgTextRoot.SetActive(localizeEtcId != 0);
        var texts = DataManager.Need<LocalizeEtcData>();
        cgTitleLabel.Text = localizeEtcId == 0 ? "" : texts.GetName(localizeEtcId);
        cgDescriptionLabel.Text = localizeEtcId == 0 ? "" : texts.GetDescription(localizeEtcId);
    }
}
