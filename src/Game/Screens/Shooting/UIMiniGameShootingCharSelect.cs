/*
 * Lets the player pick between a left and a right student and asks for a run with the chosen one.
 * Button presses go through Refresh, which drops repeats, to Show, which plays the voice and
 * starts CoChange to swap the two portraits. Swipes and arrow keys both end in Swipe, which steps
 * through hiddenCommand; completing it turns the right student into the hidden one until the left
 * one is selected or the screen is opened again. SetData has to come before Run, the one reader of
 * the content and the difficulty.
 */
using System.Collections;
using Zorv.MinigameShooting;

namespace Zorv.Screens;

/// <summary>Two students to run with, and a third one for players that know how to call her.</summary>
public sealed class UIMiniGameShootingCharSelect : UIBase
{
    private const string Clips = "UIAni_MiniGameShootingSelectChar_";

    /// <summary>Seconds between two swipes.</summary>
    private const float Patience = 2;

    /// <summary>Once around the lantern and nearly again, then up. Pell writes it to her friends.</summary>
    private static readonly SwipeDir[] hiddenCommand =
    [
        SwipeDir.Left, SwipeDir.Up, SwipeDir.Right, SwipeDir.Down, SwipeDir.Left, SwipeDir.Up, SwipeDir.Right, SwipeDir.Up,
    ];

    [Bind] public ZorvButton Button01 = null!, Button02 = null!, Start01 = null!, Start02 = null!;
    [Bind] public ZorvButton Sign = null!;
    [Bind] public ClipPlayer Char01 = null!, Char02 = null!, CharChangeAni = null!;
    [Bind] public SceneObject HiddenOff = null!, HiddenOn = null!, NormalNameEffect = null!, HiddenNameEffect = null!;
    [Bind] public Picture NameTexture = null!;
    public Texture? NormalNameTexture, HiddenNameTexture;

    /// <summary>Arrow keys do for a mouse's swipes.</summary>
    private static readonly (Key Key, SwipeDir Way)[] arrows =
        [(Key.Left, SwipeDir.Left), (Key.Right, SwipeDir.Right), (Key.Up, SwipeDir.Up), (Key.Down, SwipeDir.Down)];

    private long contentId;
    private bool isHard, selected01, isHiddenCommandOn, closeFromGameStart;
    /// <summary>
    /// Number of correct swipes so far, and so the index of the next one expected. 0 means no try
    /// is under way, and it rests at 8, the length of the command, once that is complete.
    /// </summary>
    private int hiddenCommandIndex;
    private float hiddenCommandTimer;
    private Routine? changing;

    private static ConstMiniGameShootingExcel Rows => ConstData.MiniGameShootingData;

    /// <summary>The student on the right.</summary>
    private long RightCharacterId => isHiddenCommandOn ? Rows.HiddenPlayerCharacterId : Rows.RightPlayerCharacterId;

    protected override void OnCreate()
    {
        base.OnCreate();
        Button01.onClick.Add(() => Refresh(true, false));
        Button02.onClick.Add(() => Refresh(false, false));
        Start01.onClick.Add(() => Run(Rows.LeftPlayerCharacterId));
        // RightCharacterId is looked up at the click, so the same button starts the hidden student
        // once the command is done.
        Start02.onClick.Add(() => Run(RightCharacterId));
        Sign.onClick.Add(static () => TaskManager.Instance.GetTask<ToastTask>()?.ShowToast("ShootingSign"));
    }

    public void SetData(long eventContentId, bool isHard)
    {
        contentId = eventContentId;
        this.isHard = isHard;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        isHiddenCommandOn = false;
        hiddenCommandIndex = 0;
        hiddenCommandTimer = Patience;
        closeFromGameStart = false;
        // Set to the opposite of what Refresh is about to select, since Refresh returns early when
        // nothing changes and would leave the screen without voice and animation.
        selected01 = false;
        Char01.SceneObject.SetActive(true);
        Char02.SceneObject.SetActive(false);
        // CoChange skips the background clip on opening, so the background is put into its left
        // state here.
        Utility.SampleAnimation(CharChangeAni, Clips + "Bg01", 1);
        Refresh(true, true);
    }

    public override void OnClosed()
    {
        base.OnClosed();
        // The voice is cut when the player leaves the screen, but may finish when a run was
        // requested, because Run sets the flag.
        if (!closeFromGameStart)
            MGSLogicService.StopVoice();
    }

    public void Refresh(bool select01, bool onOpend)
    {
        if (select01 == selected01)
            return;
        selected01 = select01;
        if (select01)
            Forget();
        Show(onOpend);
    }

    /// <summary>
    /// Both values go back together: an index left at 8 without the flag would make the next Swipe
    /// read past the end of hiddenCommand.
    /// </summary>
    private void Forget()
    {
        isHiddenCommandOn = false;
        hiddenCommandIndex = 0;
    }

    private void Show(bool onOpend)
    {
        MGSLogicService.PlayVoice(VoiceEvent.MGS_CharacterSelect, selected01 ? Rows.LeftPlayerCharacterId : RightCharacterId);
        // A change still under way is stopped first, so that two routines don't switch the same
        // portraits on and off.
        StopRoutine(changing);
        changing = StartRoutine(CoChange(selected01, onOpend));
    }

    /// <summary>One leaves while the other one comes. The hidden student changes places only while she is out of sight.</summary>
    private IEnumerator CoChange(bool toLeft, bool onOpend)
    {
        using var hold = InputProtecter.Hold(InputLayer.Animation);
        var (chosen, other, number, before) = toLeft ? (Char01, Char02, "01", "02") : (Char02, Char01, "02", "01");
        // Going right, the new look has to be in place before the right student appears. Going
        // left while she is still visible, it waits until she has been hidden below.
        if (!toLeft || !other.SceneObject.ActiveSelf)
            RefreshHidden();
        chosen.SceneObject.SetActive(true);
        if (!onOpend)
            StartRoutine(Utility.Play(CharChangeAni, $"{Clips}Bg{number}", false, null));
        // Started without waiting, so that the arrival overlaps the departure; the last yield
        // waits for whatever is left of it.
        var coming = StartRoutine(Utility.Play(chosen, $"{Clips}Sub{number}", false, null));
        if (other.SceneObject.ActiveSelf)
            yield return Utility.Play(other, $"{Clips}Sub{before}_R", false, null);
        other.SceneObject.SetActive(false);
        RefreshHidden();
        yield return coming;
    }

    public void RefreshHidden()
    {
        HiddenOff.SetActive(!isHiddenCommandOn);
        HiddenOn.SetActive(isHiddenCommandOn);
        NameTexture.Texture = isHiddenCommandOn ? HiddenNameTexture : NormalNameTexture;
        NormalNameEffect.SetActive(!isHiddenCommandOn);
        HiddenNameEffect.SetActive(isHiddenCommandOn);
    }

    protected override void Update()
    {
        foreach (var (key, way) in arrows)
            if (Input.IsPressed(key) && UIManager.CanInputLayer.CanInput)
                Swipe(way);
        // The countdown runs just during a try, with 1 to 7 swipes done. It uses unscaled time, so
        // the time scale doesn't stretch the two seconds.
        if (hiddenCommandIndex == 0 || isHiddenCommandOn)
            return;
        hiddenCommandTimer -= Time.UnscaledDelta;
        if (hiddenCommandTimer <= 0)
            hiddenCommandIndex = 0;
    }

    /// <summary>A wrong swipe begins anew, and isn't the first of the next try.</summary>
    public override void Swipe(SwipeDir swipe)
    {
        if (isHiddenCommandOn)
            return;
        hiddenCommandTimer = Patience;
        // For example Left, Up, Left moves the index to 1, 2 and back to 0.
        hiddenCommandIndex = swipe == hiddenCommand[hiddenCommandIndex] ? hiddenCommandIndex + 1 : 0;
        if (hiddenCommandIndex < hiddenCommand.Length)
            return;
        isHiddenCommandOn = true;
        // Set directly, with Show instead of Refresh: if the right student is already selected,
        // Refresh would return and the hidden one would not appear.
        selected01 = false;
        Show(false);
    }

    private void Run(long character)
    {
        // Set before the request, so that OnClosed already finds it if entering the run closes
        // this screen.
        closeFromGameStart = true;
        MGSManager.RequestMiniGameShootingEnter(contentId, character, isHard ? Rows.HardStageId : Rows.NormalStageId);
    }

    public override void SampleLoading() => SetData(ShootingSample.Season.EventContentId, false);
}
