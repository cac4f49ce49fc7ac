/*
 * Shows bubbles in the cafe, over students and over furniture. A student's bubble is set up by
 * Initialize, and a change of content goes through Show, which ends the running cycle, lets Fill
 * choose frame and duration, and starts CoShow; that routine ends by calling Show with what comes
 * next, or leaves the bubble standing. The furniture's bubble is given its row by SetFurniture,
 * then Play shows it and Hide takes it away. Both keep their running routine in a field and spread
 * their depths by order, so that neighbours do not mix.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The order of the bubbles has changed.</summary>
public sealed class RefreshCafeBubbleOrderMessage : BaseMessage;

/// <summary>What a student in the cafe says or feels, over her head.</summary>
public sealed class CafeCharacterBubble : Behaviour
{
    private const string TalkSprite = "Cafe_Balloon_Text", ThinkSprite = "Cafe_Balloon_Text_Think";

    [Bind] public ClipPlayer favorGo = null!;
    [Bind] public ClipPlayer emoticonGo = null!;
    [Bind] public ClipPlayer monologueGo = null!;
    [Bind] public SceneObject[] normalEmoticons = [];
    [Bind] public SceneObject rewardEmoticon = null!;

    /// <summary>By how many of her favourite tags a gift has.</summary>
    [Bind] public SceneObject[] giftEmoticons = [];

    [Bind] public Label monologueLabel = null!;
    [Bind] public Sprite monologueBg = null!;

    private readonly PseudoRandom random = new();
    private List<Widget>? orderedWidgets;
    private FloatingUIPositionComponent floatingUI = null!;
    private Routine? cycle;
    private UICafe? cafe;
    private float waitDuration;
    /// <summary>
    /// Counts the calls of Show, so that a voice that loads late can tell that its line is gone.
    /// </summary>
    private int shown;

    public CafeCharacter? Character { get; private set; }

    public long CharacterId { get; private set; }

    public BubbleType BubbleType { get; private set; }

    public bool IsFirstFavor { get; private set; }

    public int TagCount { get; set; }

    public bool IsIdle => BubbleType == BubbleType.Idle;

    private bool IsSeated => Character is { IsFurnitureAttachedState: true };

    /// <summary>Those that sit speak only when they have something to say about it.</summary>
    public bool CanStartMonologue => Character != null && Character.SceneObject.ActiveInHierarchy && IsIdle
        && DataManager.Need<CharacterDialogData>().Any(DialogCategory.Cafe, CharacterId,
            IsSeated ? DialogCondition.Interaction : DialogCondition.Idle);

    /// <summary>The heart over her head looks like a button, and greets her as a touch on herself does.</summary>
    protected override void OnCreate() => favorGo.AddComponent<TouchListener>().Clicked += () =>
    {
        // After OnUnload cafe is null, so the pattern fails and the tap does nothing, just as
        // while a gift is being given or in another input state.
        if (cafe is { IsGiveGiftProcessStarted: false, InputHandler.CurrentState: CafeInputHandler.CafeInputState.Default })
            Character?.OnClickCharacter();
    };

    public void Initialize(UICafe screen, CafeCharacter character, long characterId, BubbleType type, bool isFirstFavor)
    {
        cafe = screen;
        Character = character;
        CharacterId = characterId;
        floatingUI = GetOrAddComponent<FloatingUIPositionComponent>();
        floatingUI.SmoothTime = 0;
        floatingUI.Target = character.Floater;
        floatingUI.WorldPositionOffset = new(0,
            DataManager.Need<CharacterData>().TryGetCharacterData(characterId, out var row) ? row.HpBarHeight : 0, 0);
        // Show starts a routine only on an active object, so this must come before it.
        SceneObject.SetActive(true);
        floatingUI.ResetPosition();
        // Clears what a former use left, or Show would take an old monologue for a running one and
        // stop the voice.
        BubbleType = BubbleType.Idle;
        Show(type, isFirstFavor);
    }

    public void OnUnload()
    {
        StopRoutine(cycle);
        floatingUI.Target = null;
        Character = null;
        cafe = null;
    }

    /// <summary>Furniture is being moved, and she is hidden.</summary>
    public void OnEditStart() => Show(BubbleType.Idle, false);

    public void Show(BubbleType type, bool isFirstFavor)
    {
        shown++;
        // Looks at the old type, so it must stand before the new one is stored.
        if (BubbleType == BubbleType.Monologue)
            SoundManager.Instance.StopVoice();
        BubbleType = type;
        IsFirstFavor = isFirstFavor;
        StopRoutine(cycle);
        HideAll();
        // On an inactive object Fill is skipped: the type is kept, but no frame is shown.
        if (SceneObject.ActiveInHierarchy && Fill() is ClipPlayer frame)
            cycle = StartRoutine(CoShow(frame));
        MessagingSystem.Instance.TriggerMessage(new RefreshCafeBubbleOrderMessage());
    }

    private void HideAll()
    {
        favorGo.SceneObject.SetActive(false);
        emoticonGo.SceneObject.SetActive(false);
        monologueGo.SceneObject.SetActive(false);
    }

    /// <summary>
    /// Returns the frame to play, or null for none. A monologue without a line turns into Idle
    /// here, so BubbleType may differ from what Show was asked for.
    /// </summary>
    private ClipPlayer? Fill()
    {
        if (BubbleType == BubbleType.Idle || BubbleType == BubbleType.Monologue && !FillMonologue())
        {
            BubbleType = BubbleType.Idle;
            return null;
        }
        // An entry of 2500 gives 2.5 seconds. Without a matching entry the former duration stays;
        // a monologue has already set its own.
        if (BubbleType != BubbleType.Monologue && DataManager.Need<CafeData>().TryGetInteraction(CharacterId, out var row))
            for (var i = 0; i < row.BubbleTypeLength && i < row.BubbleDurationLength; i++)
                if (row.BubbleType(i) == BubbleType)
                    waitDuration = row.BubbleDuration(i) / 1000f;
        foreach (var emoticon in normalEmoticons)
            emoticon.SetActive(false);
        foreach (var emoticon in giftEmoticons)
            emoticon.SetActive(false);
        rewardEmoticon.SetActive(BubbleType == BubbleType.EmoticonReward);
        if (BubbleType == BubbleType.EmoticonNormal)
            normalEmoticons[random.Next(0, normalEmoticons.Length)].SetActive(true);
        // With four objects a TagCount of 0 picks the first, and 3 or more the last. At least one
        // object is needed, as Clamp throws when its upper bound is below its lower.
        if (BubbleType == BubbleType.EmoticonGiveGift)
            giftEmoticons[Math.Clamp(TagCount, 0, giftEmoticons.Length - 1)].SetActive(true);
        return BubbleType switch
        {
            BubbleType.Monologue => monologueGo,
            BubbleType.EmoticonFavorite => favorGo,
            _ => emoticonGo,
        };
    }

    private bool FillMonologue()
    {
        if (DataManager.Need<CharacterDialogData>().PickRandomOne(DialogCategory.Cafe, CharacterId,
            IsSeated ? DialogCondition.Interaction : DialogCondition.Idle, -1) is not CharacterDialogInfo line)
            return false;
        monologueLabel.Text = GameSetting.Language == Language.Kr ? line.LocalizeKR : line.LocalizeJP;
        UIService.SetUISprite(monologueBg, line.DialogType == DialogType.Talk ? TalkSprite : ThinkSprite);
        waitDuration = (line.Duration > 0 ? line.Duration : ConstData.CommonData.CafeMonologueDefaultDuration) / 1000f;
        var wanted = shown;
        AudioService.LoadAudioClipsByDialog(AudioService.VoicesOf(line), clips =>
        {
            // The clips may come after the next Show or after the bubble's end; playing them then
            // would speak over other content.
            if (wanted != shown || this == null || clips is not [var first, ..])
                return;
            SoundManager.Instance.PlayDialog(first);
            // CoShow reads this once its opening clip is over; a voice that loads later still
            // plays, but no longer changes the wait.
            waitDuration = first.Length;
        });
        return true;
    }

    /// <summary>In, a while, out again; then her wish for a greeting is seen again, if she has one.</summary>
    private IEnumerator CoShow(ClipPlayer frame)
    {
        frame.SceneObject.SetActive(true);
        // A frame without a clip stays up until the next Show.
        if (frame.Clip is not AnimationClip clip)
            yield break;
        yield return Utility.Play(frame, clip.Name, false, null);
        // These two have no time limit and stay until another call of Show replaces them.
        if (BubbleType == BubbleType.EmoticonGiveGift || BubbleType == BubbleType.EmoticonFavorite && IsFirstFavor)
            yield break;
        yield return new WaitSeconds(waitDuration);
        yield return Utility.ReverseNonTimeScale(frame, clip, null);
        // When OnMonologueFinish is called the type is still Monologue, so CanStartMonologue is
        // false for this bubble.
        var wasMonologue = BubbleType == BubbleType.Monologue;
        // A new content ends this routine, so that it comes last.
        if (wasMonologue && cafe != null)
            cafe.OnMonologueFinish(0);
        Show(IsFirstFavor ? BubbleType.EmoticonFavorite : BubbleType.Idle, IsFirstFavor);
    }

    /// <summary>Nearer ones have higher numbers. The balloon lies under its text.</summary>
    public void SetOrderByFloaterDistance(int order)
    {
        orderedWidgets ??= GetComponentsInChildren<Widget>(includeInactive: true);
        // Order 3 gives the widgets 7 and the balloon 6, order 4 gives 9 and 8, so bubbles do not
        // interleave. The balloon is set last because the loop may have reached it too.
        foreach (var widget in orderedWidgets)
            widget.Depth = order * 2 + 1;
        monologueBg.Depth = order * 2;
    }
}

/// <summary>What a piece of furniture has to offer, over it. A tap goes there.</summary>
public sealed class FunctionalFurnitureBubble : Behaviour
{
    [Bind] public ZorvButton openButton = null!;
    [Bind] public SceneObject eventCollectionIcon = null!;
    [Bind] public SceneObject videoIcon = null!;
    [Bind] public SceneObject trophyIcon = null!;
    [Bind(Optional = true)] public ClipPlayer myAnimation = null!;

    private List<Widget>? orderedWidgets;
    private Routine? cycle;
    private FurnitureExcel furniture;

    public FurnitureFunctionType FunctionType => furniture.FurnitureFunctionType;

    protected override void OnCreate() => openButton.onClick.Add(OnClickOpenUI);

    /// <summary>
    /// At most one icon is lit; for another function none is, and a tap opens nothing.
    /// </summary>
    public void SetFurniture(FurnitureExcel row)
    {
        furniture = row;
        eventCollectionIcon.SetActive(FunctionType == FurnitureFunctionType.EventCollection);
        videoIcon.SetActive(FunctionType == FurnitureFunctionType.VideoPlay);
        trophyIcon.SetActive(FunctionType == FurnitureFunctionType.TrophyCollection);
    }

    public void Play()
    {
        SceneObject.SetActive(true);
        // A second Play starts the time anew instead of letting the first routine hide the bubble
        // early.
        StopRoutine(cycle);
        cycle = StartRoutine(CoShow());
    }

    /// <summary>Without the option it is gone again after a while.</summary>
    private IEnumerator CoShow()
    {
        if (myAnimation.Clip is AnimationClip clip)
            yield return Utility.Play(myAnimation, clip.Name, false, null);
        yield return new WaitSeconds(ConstData.CommonData.CafeBubbleIdleDurationMilliSec / 1000f);
        // Read only after the wait, so a change of the option in the meantime counts.
        if (ClientSaveDataRepository.Instance.Get<CafeOption>().FurnitureBubble == ToggleValue.On)
            yield break;
        if (myAnimation.Clip is AnimationClip back)
            yield return Utility.ReverseNonTimeScale(myAnimation, back, null);
        Hide();
    }

    /// <summary>
    /// CoShow ends with this call as well and so stops itself; nothing may follow it there.
    /// </summary>
    public void Hide()
    {
        StopRoutine(cycle);
        SceneObject.SetActive(false);
    }

    /// <summary>The icons lie on their button.</summary>
    public void SetOrderByDistance(int order)
    {
        orderedWidgets ??= GetComponentsInChildren<Widget>(includeInactive: true);
        foreach (var widget in orderedWidgets)
            widget.Depth = order * 2 + 1;
        // Order 3 gives the button 7 and the icons 8, still below the 9 of order 4. The loop above
        // may have set the icons as well, so they come second.
        foreach (var icon in new[] { eventCollectionIcon, videoIcon, trophyIcon })
            icon.GetComponent<Widget>()!.Depth = order * 2 + 2;
    }

    public void OnClickOpenUI()
    {
        switch (FunctionType)
        {
            case FurnitureFunctionType.EventCollection:
                UIEventCollection.OpenEventCollection(furniture.EventCollectionId, forceOpen: true);
                break;
            case FurnitureFunctionType.TrophyCollection:
                UIManager.Instance.OpenAsync<UITrophyCollection>();
                break;
            case FurnitureFunctionType.VideoPlay:
                // A copy, since SetFurniture may change the field before the popup is ready to
                // take the id.
                var id = furniture.Id;
                UIManager.Instance.OpenAsync<UIPopup_VideoPlay>(popup => popup.SetData(id));
                break;
        }
    }
}
