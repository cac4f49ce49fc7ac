/*
 * Runs the battle's buttons for automatic skill use, speed and pause. BindControls wires the
 * clicks; the Init methods then set which buttons are seen for a battle, and HideForTutorials,
 * which has to run after them, overrules their choice. Saved choices are kept per battle type in
 * ClientSaveDataRepository, while a ground's forced setting takes precedence over them. Pausing
 * goes through CheckCanPause and HoldTime, and Unpause must undo HoldTime on each way out.
 */
namespace Zorv.Screens;

/// <summary>The buttons that change how the battle runs: skills by themselves, speed, skipping, a pause.</summary>
public sealed partial class UIBattle
{
    /// <summary>Logic frames after a skill's scene began in which the player can't pause.</summary>
    private const int SceneStartFrames = 5;

    [Bind] public ZorvButton PauseButton = null!;
    [Bind] public ZorvButton AutoOnButton = null!;
    [Bind] public ZorvButton AutoOffButton = null!;
    [Bind] public ZorvButton[] SpeedButtonList = [];
    [Bind(Optional = true)] public ZorvButton? AutoLockButton, SpeedLockButton;

    /// <summary>
    /// Null when the ground table has no row for the battle's ground; the callers then treat
    /// nothing as forced.
    /// </summary>
    private GroundExcel? Ground => DataManager.Need<GroundData>().TryGetValue(Battle.GroundId, out var row) ? row : null;

    private static void Toast(string id) => TaskManager.Instance.GetTask<ToastTask>()?.ShowToast(id);

    private void BindControls()
    {
        PauseButton.onClick.Add(OnClickPause);
        AutoOnButton.onClick.Add(OnClickAutoOn);
        AutoOffButton.onClick.Add(OnClickAutoOff);
        AutoLockButton?.onClick.Add(OnClickAutoLock);
        SpeedLockButton?.onClick.Add(OnClickSpeedLock);
        SkipLockButton?.onClick.Add(OnSkipLockClick);
        SkipActiveButton?.onClick.Add(OnSkipActiveClick);
        foreach (var button in SpeedButtonList)
            button.onClick.Add(OnClickSpeedChange);
    }

    /// <summary>The battle is there to teach the cards, so automatic use is off.</summary>
    private bool TeachesCards => Tutorial?.IsTutorialStageBattleStateCheck(Battle.StageId) == true;

    /// <summary>
    /// The first test that holds decides: the prologue loses the stage label and the controls, the
    /// adventure tutorial just the pause, and a card lesson shows auto as off and locked.
    /// </summary>
    private void HideForTutorials()
    {
        if (Tutorial?.IsTutorialPrologueBattleStateCheck() == true)
        {
            Utility.SetActive(StageLabelObject, false);
            foreach (var button in (ZorvButton?[])[AutoLockButton, AutoOnButton, AutoOffButton, PauseButton, SpeedLockButton,
                .. SpeedButtonList])
                Utility.SetActive(button, false);
        }
        else if (Tutorial?.IsTutorialAdventureBattleStateCheck() == true)
        {
            Utility.SetActive(PauseButton, false);
        }
        else if (TeachesCards)
        {
            ShowAuto(false);
            Utility.SetActive(AutoLockButton, true);
        }
    }

    // Skills by themselves.

    public static bool SavedAutoUse(BattleTypes type) => ClientSaveDataRepository.Instance.Get<AutoSkillUse>().GetAutoUseSkill(type);

    /// <summary>
    /// A forced ground setting beats the saved one: Auto gives on, another value than None gives
    /// off. With None the saved choice counts, except in the prologue and in card lessons, where it
    /// is off.
    /// </summary>
    public void InitAutoButton()
    {
        var forced = Ground?.ForcedSkillUse ?? TacticSkillUse.None;
        if (battleType == BattleTypes.Arena)
        {
            // The arena shows auto as on and locked, and returns before the logic or the saved
            // choice is touched.
            ShowAuto(true);
            Utility.SetActive(AutoLockButton, true);
            return;
        }
        var isOn = forced == TacticSkillUse.None
            ? SavedAutoUse(battleType) && Tutorial?.IsTutorialPrologueBattleStateCheck() != true && !TeachesCards
            : forced == TacticSkillUse.Auto;
        Utility.SetActive(AutoLockButton, forced != TacticSkillUse.None);
        SetAutoUse(isOn);
        ShowAuto(isOn);
    }

    /// <summary>
    /// The button seen tells the present state, so a click on AutoOnButton switches automatic use
    /// off and one on AutoOffButton switches it on.
    /// </summary>
    private void ShowAuto(bool isOn)
    {
        AutoOnButton.SceneObject.SetActive(isOn);
        AutoOffButton.SceneObject.SetActive(!isOn);
    }

    private void SetAutoUse(bool isOn) => Scene?.LogicComponent.Enter(input => input.SetAutoUse(isOn));

    public void OnClickAutoOn()
    {
        if (battleType == BattleTypes.Arena)
            Toast("Combat_Arena_TurnOff_AutoSkill");
        else
            ChangeAuto(false);
    }

    public void OnClickAutoOff() => ChangeAuto(true);

    private void ChangeAuto(bool isOn)
    {
        // The pattern fails for a missing scene too, so nothing is saved or shown without a
        // running scene, nor during an aim.
        if (Scene is not { IsBulletTime: false })
            return;
        SetAutoUse(isOn);
        ClientSaveDataRepository.Instance.Get<AutoSkillUse>().SetAutoUseSkill(battleType, isOn);
        ShowAuto(isOn);
    }

    public void OnClickAutoLock()
    {
        if (battleType == BattleTypes.Arena)
            Toast("Combat_Arena_TurnOff_AutoSkill");
        else if (Ground is { ForcedSkillUse: not TacticSkillUse.None })
            Toast("Combat_SkillUseNotChangeable");
    }

    // Speed.

    public void InitSpeedButton()
    {
        if (Ground is { ForcedTacticSpeed: not TacticSpeed.None and var forced })
        {
            Utility.SetActive(SpeedLockButton, true);
            // Forced values lie one above the button's index: a value of 2 shows the button at
            // index 1.
            ShowSpeed((int)forced - 1);
        }
        else
        {
            Utility.SetActive(SpeedLockButton, SpeedLock != null);
            ShowSpeed(ClientSaveDataRepository.Instance.Get<GameSpeedSaveData>().GetGameSpeed(battleType).Type);
        }
    }

    /// <summary>Null unless the account may not change it yet.</summary>
    private static OpenConditionLockReason? SpeedLock =>
        ZorvAccount.Instance.OpenCondition.Check(OpenConditionContent.Tactic_Speed) is { Condition: OpenCondition.Lock, Reason: var reason }
        ? reason : null;

    private void ShowSpeed(GameSpeedSaveData.GameSpeedType type) =>
        ShowSpeed(type switch { GameSpeedSaveData.GameSpeedType.SlowSpeed => 0, GameSpeedSaveData.GameSpeedType.NormalSpeed => 1, _ => 2 });

    /// <summary>
    /// Leaves one button seen; an index outside the list hides them all.
    /// </summary>
    private void ShowSpeed(int shown)
    {
        for (var i = 0; i < SpeedButtonList.Length; i++)
            SpeedButtonList[i].SceneObject.SetActive(i == shown);
    }

    public void OnClickSpeedChange()
    {
        if (Scene is not { IsBulletTime: false })
            return;
        // The toggle both picks the next speed and stores it for this battle type, so the time
        // scale and the button follow from its result.
        var (type, timeScale) = ClientSaveDataRepository.Instance.Get<GameSpeedSaveData>().ToggleAndSetGameSpeedData(battleType);
        TimeScaleService.Set(timeScale);
        ShowSpeed(type);
    }

    public void OnClickSpeedLock()
    {
        // The account's lock is told before the ground's, so when both hold the player hears of
        // the account's.
        if (SpeedLock is OpenConditionLockReason reason)
            ZorvAccount.Instance.OpenCondition.ShowOpenConditionLockToast(OpenConditionContent.Tactic_Speed, reason);
        else if (Ground is { ForcedTacticSpeed: not TacticSpeed.None })
            Toast("Combat_TimeScaleNotChangeable");
    }

    // A pause.

    public bool CheckCanPause()
    {
        // Not a pure test: during an aim it cancels the aim and answers false, so the player has
        // to ask again. With a skill scene started at frame 100, frames 100 to 104 refuse and 105
        // passes; a start frame later than the present one doesn't refuse.
        var battle = Battle;
        // The menu could take no touch, and what holds them may wait for the battle's time.
        if (!UIManager.CanInputLayer.CanInput || Tutorial?.IsTutorialPrologueBattleStateCheck() == true
            || Tutorial?.IsTutorialAdventureBattleStateCheck() == true
            || battle.CurrentFrame - SkillTimelinePlayer.LastExSkillTimeLineStartFrame is >= 0 and < SceneStartFrames
            || battle.RemainGameTimeFrame < 1)
            return false;
        if (Scene is { IsBulletTime: true } scene)
        {
            scene.CancelBulletTime();
            return false;
        }
        return !UIManager.Instance.IsOpened<UIPause>() && !SkillTimelinePlayer.IsPlayingAny
            && !UIManager.Instance.FadeInOutTween.SceneObject.ActiveInHierarchy
            && !TimeLinePlayer.Instance.IsPlaying && battle.GameState != BattleLogicState.Finished;
    }

    public void OnClickPause() => Pause();

    /// <summary>False when it can't be now; an aim ends first.</summary>
    public bool Pause(Action? onPaused = null)
    {
        if (!CheckCanPause())
            return false;
        // Time stops before the menu is asked for, since opening is asynchronous and the battle
        // would run on meanwhile.
        HoldTime();
        // Whatever keeps the menu from opening must not leave the battle standing.
        UIManager.Instance.OpenAsync<UIPause>(screen => screen.SetPauser(this), _ => onPaused?.Invoke(), refused: Unpause);
        return true;
    }

    private void HoldTime()
    {
        // This screen is the key under which time is held, and Resume in Unpause has to pass the
        // same one.
        TimeScaleService.Pause(this, 0, 1);
        AudioService.AllPauseAudioSources(true, true);
    }

    public void Unpause()
    {
        TimeScaleService.Resume(this);
        AudioService.AllPauseAudioSources(false, true);
    }

    public override void OnAndroidBackButton() => OnClickPause();
}
