/*
 * Shows the banner of a won or lost battle and then hands over to UIVictory or UIDefeat.
 * Initialize has to come first: it stores the outcome, clears the pictures and draws the account
 * as it was. Co_Loading lets the field slow down, and OnOpened shows the pictures, starts the clip
 * and launches the hand-over that fits the outcome. The waits share isTapped, so one tap shortens
 * those that follow as well. With no running battle the banner just plays and goes back.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The banner over the field at the moment in which a battle is decided.</summary>
public sealed class UIBattleResult : UIBase
{
    public enum BattleResultType
    {
        Victory,
        Defeat,
    }

    private const float CalmDown = 1, MixSeconds = 0.5f;

    [Bind] public SceneObject victory = null!;
    [Bind] public SceneObject defeat = null!;
    [Bind] public SceneObject arenaWin = null!;
    [Bind] public SceneObject arenaLose = null!;
    [Bind] public SceneObject loseBg = null!;
    [Bind] public UILostLeader leader = null!;
    [Bind] public List<Label> timeLabels = [];
    [Bind] public Label worldRaidDamageLabel = null!;
    [Bind] public AccountLevelExpIndicator playerInfo = null!;
    public ClipPlayer BattleResultAnimation = null!;

    private bool skipResult, isHideSummaryButton;

    /// <summary>One tap ends all that the player only looks at here.</summary>
    private bool isTapped;
    private BattleActorComponent? battleActorComponent;

    public BattleResultType ResultType { get; set; }

    public BattleTypes BattleType { get; set; }

    private static Battle? Battle => TaskManager.Instance.GetTask<ZorvBattleTask>()?.Battle;

    /// <summary>
    /// A victory uses one clip for all battle types, the arena included; only defeats differ by
    /// type.
    /// </summary>
    private string ResultAnimationName => ResultType == BattleResultType.Victory ? "UIAni_Battle_Result" : BattleType switch
    {
        BattleTypes.Arena => "UIAni_Battle_Result_Arena",
        BattleTypes.WorldRaid => "UIAni_Battle_Result_WorldRaid",
        _ => "UIAni_Battle_Result_Other",
    };

    public void Initialize(BattleTypes battleType, BattleResultType battleResult, long stageId, TimeSpan timeSpan,
        BattleActorComponent? actorComponent, bool skipResult)
    {
        ResultType = battleResult;
        BattleType = battleType;
        this.skipResult = skipResult;
        isTapped = false;
        battleActorComponent = actorComponent;
        var time = Battle is { IsRaid: true } ? UIService.ExactBattleTime(timeSpan) : UIService.BattleTime(timeSpan);
        foreach (var label in timeLabels)
            label.Text = time;
        // True only for a left team that is there but has neither starters nor supporters, so that
        // the next screen offers no summary of nobody. Without a battle or a left team it is
        // false.
        isHideSummaryButton = Battle?.Setting.LeftTeam is { Starters.Count: 0, Supporters.Count: 0 };
        foreach (var picture in new[] { victory, defeat, arenaWin, arenaLose, loseBg })
            picture.SetActive(false);
        leader.Hide();
        worldRaidDamageLabel.Text = "";
        // Draws the state from before the gain; UpdatePlayerInfo later plays the rise from here to
        // the account's state at that time.
        playerInfo.SetData(ZorvAccount.Instance.AccountInfo, battleType, stageId, playCount: 1);
    }

    public void UpdatePlayerInfo() => playerInfo.Play();

    /// <summary>The field comes to rest behind it.</summary>
    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // Without actors there is no field to bring to rest, so the waits and the change of time
        // scale are left out.
        if (battleActorComponent == null)
            yield break;
        yield return Look(CalmDown);
        SoundManager.Instance.SetSnapShot("DefaultMix", MixSeconds);
        // From here on scaled time almost stands still, so waits on this screen have to count
        // unscaled or real seconds.
        TimeScaleService.Set(ConstData.CommonData.BaseTimeScale * 0.0001f);
        yield return Look(CalmDown);
    }

    private WaitUntil Look(float seconds)
    {
        var end = Time.UnscaledNow + seconds;
        // The tap is kept in the field, not just tested, so a later Look ends at once. Initialize
        // clears it for the next battle.
        return new WaitUntil(() => (isTapped |= InputWrapper.GetTouchDown()) || Time.UnscaledNow >= end);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Stays 0 when the result is skipped or no clip has the wanted name; the hand-over then
        // doesn't wait for an animation.
        var seconds = 0f;
        if (!skipResult)
        {
            ShowResult();
            if (BattleResultAnimation != null
                && BattleResultAnimation.Clips.FirstOrDefault(clip => clip.Name == ResultAnimationName) is AnimationClip clip)
            {
                seconds = clip.Length;
                BattleResultAnimation.Play(clip.Name);
            }
        }
        if (Battle is not Battle battle)
        {
            // Nothing follows it.
            StartRoutine(CoGo(seconds));
            return;
        }
        SaveEchelonOnRecentPreset(battle.Setting);
        // Runs on TaskManager, not on this screen, because the victory's hand-over closes the
        // screen before it opens the next one.
        TaskManager.Instance.StartRoutine(ResultType == BattleResultType.Victory ? CoHandOverVictory(seconds) : CoHandOverDefeat(seconds));
    }

    private IEnumerator CoGo(float seconds)
    {
        yield return new WaitRealSeconds(seconds);
        OnBack();
    }

    /// <summary>
    /// Exactly one of the four outcome pictures is switched on, by outcome and by arena or not;
    /// loseBg joins either defeat.
    /// </summary>
    private void ShowResult()
    {
        var (isWon, isArena) = (ResultType == BattleResultType.Victory, BattleType == BattleTypes.Arena);
        victory.SetActive(isWon && !isArena);
        defeat.SetActive(!isWon && !isArena);
        arenaWin.SetActive(isWon && isArena);
        arenaLose.SetActive(!isWon && isArena);
        loseBg.SetActive(!isWon);
        if (!isWon && Battle is Battle lost)
            ShowLeader(lost);
        // The damage text depends on the world raid, not on the outcome. If the stage isn't found,
        // the label keeps the empty text from Initialize.
        if (Battle is SingleRaidBattle { IsWorldRaid: true } raid
            && DataManager.Need<WorldRaidData>().TryGetStageInfo(raid.Setting.StageId, out var stage))
            worldRaidDamageLabel.Text = raid.CurrentBattlePlayerDamage < 1
                ? ScreenLooks.Localize("UI_BattleEnd_WORLDRAIDNoDamage", stage.GetStageBossName())
                : ScreenLooks.Localize("UI_DEFEAT_WORLDRAIDBATTLE", stage.GetStageBossName(),
                    ScreenLooks.Localize("Raid_Season_RankingPoint", $"{raid.CurrentBattlePlayerDamage:N0}"));
    }

    private void ShowLeader(Battle battle)
    {
        // Falls back to the first starter when none has the leader's server id. A team without
        // starters shows nobody, as Initialize has hidden the leader.
        if (battle.Setting.LeftTeam is TeamSetting team
            && (team.Starters.Find(hero => hero.ServerId == team.LeaderCharacterServerId) ?? team.Starters.FirstOrDefault()) is HeroSetting hero)
            leader.Show(hero.HeroId, isBrave: battle.PlayerGroup.AliveCharacters.Count > 0);
    }

    private IEnumerator CoHandOverVictory(float seconds)
    {
        yield return Look(seconds);
        HideField();
        // Copied before the screen closes, since the callbacks below run later and shouldn't
        // depend on its fields.
        var (hidesSummary, skips) = (isHideSummaryButton, skipResult);
        UIManager.Instance.Close<UIBattleResult>();
        // If UIVictory is refused, BattleExit.Leave takes the player out, as this banner is
        // already closed and nothing else would lead on.
        UIManager.Instance.OpenAsync<UIVictory>(screen =>
        {
            if (hidesSummary)
                screen.HideSummaryButton();
            if (skips)
                screen.SkipOpenAnimation();
        }, screen =>
        {
            if (skips)
                screen.SkipToShowResult();
        }, refused: static () => BattleExit.Leave());
    }

    /// <summary>Only the team stays to celebrate.</summary>
    private void HideField()
    {
        if (battleActorComponent == null || Battle is not Battle battle)
            return;
        // Hides everyone outside the player's group, and within it the vehicles, summoned ones and
        // hallucinations.
        foreach (var actor in battleActorComponent.Actors)
            if (actor.Character is Character fighter
                && (fighter.GroupTag != battle.PlayerGroup.GroupTag
                    || fighter.TacticEntityType is TacticEntityType.Vehicle or TacticEntityType.Summoned or TacticEntityType.Hallucination))
                actor.SceneObject.SetActive(false);
        foreach (var thing in battleActorComponent.Obstacles.Concat<EntityVisual>(battleActorComponent.BattleItems))
            if (thing != null)
                thing.SceneObject.SetActive(false);
        ParticleManager.Instance.ForceDestroyAll();
    }

    /// <summary>This screen stays behind that of the defeat, which takes it away when it leaves.</summary>
    private IEnumerator CoHandOverDefeat(float seconds)
    {
        // Only these types keep the banner up for the length of its clip or until a tap; after
        // other defeats UIDefeat is opened at once. The raids also play the rise of the account's
        // experience here, scenario battles don't.
        if (BattleType is BattleTypes.ScenarioMode or BattleTypes.SingleRaid or BattleTypes.MultiRaid or BattleTypes.EliminateRaid
            or BattleTypes.WorldRaid)
        {
            yield return Look(seconds);
            if (BattleType != BattleTypes.ScenarioMode)
                UpdatePlayerInfo();
        }
        var hidesSummary = isHideSummaryButton;
        UIManager.Instance.OpenAsync<UIDefeat>(screen =>
        {
            if (hidesSummary)
                screen.HideSummaryButton();
        }, refused: static () => BattleExit.Leave());
    }

    /// <summary>The formation offers the teams that fought last.</summary>
    private static void SaveEchelonOnRecentPreset(BattleSetting setting)
    {
        // Types that aren't listed give None and store nothing. Event and conquest battles count
        // only if their row is found and prescribes no echelon: a FixedEchelonId of 5 falls
        // through to None, while 0 is kept.
        var type = setting.BattleType switch
        {
            BattleTypes.Adventure => EchelonType.Adventure,
            BattleTypes.WeekDungeonChaserA => EchelonType.WeekDungeonChaserA,
            BattleTypes.WeekDungeonChaserB => EchelonType.WeekDungeonChaserB,
            BattleTypes.WeekDungeonChaserC => EchelonType.WeekDungeonChaserC,
            BattleTypes.WeekDungeonBlood => EchelonType.WeekDungeonBlood,
            BattleTypes.WeekDungeonFindGift => EchelonType.WeekDungeonFindGift,
            BattleTypes.EventContent when DataManager.Need<EventContentData>().TryGetStageInfo(setting.StageId, out var stage)
                && stage.FixedEchelonId <= 0 => EchelonType.EventContent,
            BattleTypes.SingleRaid => EchelonType.Raid,
            BattleTypes.EliminateRaid => ZorvAccount.Instance.EliminateRaidObject.GetEchelonType(),
            BattleTypes.Arena => EchelonType.ArenaAttack,
            BattleTypes.TimeAttack => EchelonType.TimeAttack,
            BattleTypes.SchoolDungeonA => EchelonType.SchoolDungeonA,
            BattleTypes.SchoolDungeonB => EchelonType.SchoolDungeonB,
            BattleTypes.SchoolDungeonC => EchelonType.SchoolDungeonC,
            BattleTypes.WorldRaid => EchelonType.WorldRaid,
            BattleTypes.Conquest when DataManager.Need<ConquestData>().TryGetUnitExcel(setting.StageId, out var unit)
                && unit.FixedEchelonId <= 0 => EchelonType.Conquest,
            _ => EchelonType.None,
        };
        // The setting may prescribe an echelon as well, and a team without a positive number has
        // no place in the formation to remember.
        if (type != EchelonType.None && setting.LeftTeam is { EchelonNumber: > 0 } team && setting.FixedEchelonId == 0)
            ZorvAccount.Instance.EchelonInfo.SaveRecentBattleEchelon(type, team.EchelonNumber);
    }

    public override void Sample()
    {
        Initialize(BattleTypes.Adventure, BattleResultType.Victory, 1011101, TimeSpan.FromSeconds(72), null, false);
        // Has to follow Initialize, which fills the indicator from the real account.
        playerInfo.SetData(new AccountInfo { Nickname = "Sensei", Level = 12, Exp = 60 }, 10, 0);
        ShowResult();
    }

    /// <summary>As after a battle that the student has lost.</summary>
    internal void SampleLost(long student)
    {
        Sample();
        // Set after Sample, which initializes a victory; the second ShowResult then swaps the
        // pictures.
        ResultType = BattleResultType.Defeat;
        ShowResult();
        // ShowResult looks for a leader only in a running battle, so the student is shown
        // directly.
        leader.Show(student, isBrave: false);
    }
}
