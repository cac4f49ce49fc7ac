/*
 * Stands for one boss group on the season's map, and notices when its state has moved on since the
 * player was last told. SetBossInfo must find the season and group first; CheckAppearState then
 * compares the current state with the saved one, saves the new one and notes a clip in AniInfo.
 * The zone checks all its balloons before it asks CheckHideToSpawn, because that looks at the
 * AniInfo of others. A tap opens the boss's popup, or asks the server when the balloon is out of
 * date.
 */
using BossAppearState = Zorv.Accounts.WorldRaidObject.BossAppearState;

namespace Zorv.Screens;

/// <summary>The clip with which a balloon tells that its boss has gone on.</summary>
public sealed class WorldRaidZoneBalloonAniInfo
{
    public BossAppearState AniType { get; set; }

    public long GroupId { get; set; }

    public ClipPlayer? AniClip { get; set; }

    public string AniName { get; set; } = "";

    public bool NeedPlay { get; set; }

    /// <summary>
    /// Asks the player for the name as well, so a noted clip that it doesn't have isn't counted.
    /// </summary>
    public bool HasClip => NeedPlay && AniClip != null && AniClip.Has(AniName);

    /// <summary>
    /// Run at the start of each check, so that a clip noted by an earlier one isn't taken for a new
    /// change.
    /// </summary>
    public void ResetInfo()
    {
        AniType = BossAppearState.Ready;
        GroupId = 0;
        AniClip = null;
        AniName = "";
        NeedPlay = false;
    }
}

/// <summary>A boss over the season's place: how he stands, and the way to him.</summary>
public sealed partial class UIWorldRaidZoneBalloon : Behaviour
{
    [Bind] public ClipPlayer UIAni = null!;
    [Bind] public ZorvButton BalloonButton = null!;
    [Bind] public Picture BossPortrait = null!;
    [Bind] public Picture DisableBossPortrait = null!;
    [Bind(Optional = true)] public SceneObject? FX_UIAni, FX_MaxParticipant;
    [Bind] public SceneObject LockCover = null!, ClearCoverDim = null!;
    [Bind] public Widget LightCover = null!;
    [Bind] public TweenPosition FloatingTween = null!;
    [Bind] public UIWorldRaidZoneBalloon_HpController HpController = null!;
    [Bind] public UIWorldRaidZoneBalloon_TagController TagCollection = null!;

    /// <summary>Some locations play it themselves.</summary>
    public bool ExceptFromZoneUIAniPlay;

    /// <summary>How the last piece appears at this place.</summary>
    public string ScenarioClip = "";
    /// <summary>
    /// The group this place is meant for. GetBalloonGroupId gives 0 instead until SetBossInfo has
    /// found that group in the season.
    /// </summary>
    public long bossGroupId;

    private WorldRaidSeasonInfo? seasonInfo;
    private WorldRaidBossGroupInfo? groupInfo;
    /// <summary>
    /// Started by SetRemainTime and stopped by SetTagCollection.
    /// </summary>
    private Routine? countdown;

    private static WorldRaidObject Raid => ZorvAccount.Instance.WorldRaidObject;

    private static WorldRaidData Raids => DataManager.Need<WorldRaidData>();

    public bool IsPlayable { get; set; } = true;

    public bool PhaseChangeMode { get; set; }

    /// <summary>Of two bosses at one place, the one that is looked at.</summary>
    public bool PhaseChangeMode_BossAppear { get; set; }

    /// <summary>
    /// The state at the last CheckAppearState. The account's own answer may be ahead of it, and
    /// OnClickButton compares the two.
    /// </summary>
    public BossAppearState CurrentAppearState { get; private set; }

    public WorldRaidZoneBalloonAniInfo AniInfo { get; } = new();

    protected override void OnCreate()
    {
        BalloonButton.onClick.Add(OnClickButton);
        this.Hear<WorldBossHpFakeSyncCallBackMessage>(message =>
        {
            // Glides to the new health, and only for a shared boss who is being fought; other
            // states show no bar.
            if (CurrentAppearState == BossAppearState.World && groupInfo != null && message.TryGetHp(groupInfo.GroupId, out var health))
                SetHpOnSync(health, fromZero: false, andPlay: true);
        });
    }

    protected override void OnEnable()
    {
        // Puts out each child effect, so that one left lit when the balloon was hidden doesn't
        // show again with it.
        if (FX_UIAni != null)
            for (var i = 0; i < FX_UIAni.Transform.ChildCount; i++)
                FX_UIAni.Transform.GetChild(i).SceneObject.SetActive(false);
        Utility.SetActive(FX_MaxParticipant, false);
    }

    // What it stands for.

    public long GetBalloonGroupId() => groupInfo?.GroupId ?? 0;

    public bool IsHideBeforeSpawn() => groupInfo is { IsHideBeforeSpawn: true };

    public bool IsHideAnotherBossParcelWhenSpawn() => groupInfo is { IsHideAnotherBossParcelWhenSpawn: true };

    public List<long> GetAnotherBossKilledIds() => groupInfo?.AnotherBossKilled ?? [];

    public bool SetBossInfo(long seasonId)
    {
        // Cleared before the checks, so a false answer leaves no group behind: the id is then 0
        // and CheckAppearState does nothing.
        groupInfo = null;
        // The closing time itself already counts as closed, unless the season may be played
        // outside its time.
        if (!Raids.TryGetSeasonInfo(seasonId, out seasonInfo)
            || ServerClock.Now >= seasonInfo.EventContentCloseTime && !seasonInfo.CanPlayNotSeasonTime
            || !seasonInfo.RaidBossGroup.Exists(boss => boss.GroupId == bossGroupId))
            return false;
        return Raids.TryGetGroupInfo(bossGroupId, out groupInfo);
    }

    // How he stands.

    /// <summary>What has changed since the player was last told is noted, called out and shown once. An answer has told of a fall itself.</summary>
    public void CheckAppearState(bool fromAnswer)
    {
        if (seasonInfo == null || groupInfo == null)
            return;
        AniInfo.ResetInfo();
        AniInfo.GroupId = groupInfo.GroupId;
        AniInfo.AniClip = UIAni;
        CurrentAppearState = Raid.GetCurrentBossAppearState(seasonInfo, groupInfo);
        var told = ClientSaveDataRepository.Instance.Get<WorldRaidSaveData>().GetBossAppearDic();
        // Null means that the player was never told anything of this boss, which differs from a
        // saved Ready.
        BossAppearState? before = told.TryGetValue(groupInfo.GroupId, out var saved) ? saved : null;
        // With Ready saved and World now, the arrival is told and World saved; at the next check
        // no case fits and NeedPlay stays false. A boss who came and fell between two checks goes
        // from Ready to Clear, and only his end is told.
        switch (CurrentAppearState)
        {
            case BossAppearState.Ready when before == null:
                Announce();
                break;
            case BossAppearState.World when before is null or BossAppearState.Ready:
                TellArrival(OperatorCondition.WorldRaidBossSpawn);
                // After TellArrival, which sets NeedPlay: SetHpOnEnter reads it to decide whether
                // the bar grows now or within the clip. Without an entry for the boss he is shown
                // at full health.
                SetHpOnEnter(Raid.GetWorldBossDB(bossGroupId)?.HP ?? groupInfo.WorldBossHP);
                break;
            // The shared fight was never seen here, so the last piece is announced as an arrival
            // and not as a next step.
            case BossAppearState.Scenario when before is null or BossAppearState.Ready:
                TellArrival(OperatorCondition.WorldRaidBossSpawn);
                break;
            case BossAppearState.Scenario when before == BossAppearState.World:
                TellArrival(OperatorCondition.WorldRaidScenarioBattle);
                break;
            case BossAppearState.Clear when before != BossAppearState.Clear:
                TellEnd(fromAnswer);
                break;
        }
    }

    private void TellArrival(OperatorCondition condition)
    {
        Raid.RequestShowOperator(groupInfo!.GroupId, condition);
        Announce();
        WorldRaidObject.RequestPlaySpecificOpenEvent(groupInfo.GroupId);
    }

    private void TellEnd(bool fromAnswer)
    {
        // A group with a scenario boss gets its own toast, even after an answer; the common toast
        // for a fall is left out then.
        if (Raids.ContainScenarioBoss(groupInfo!.GroupId))
            WorldRaidObject.ShowToastOnSync("WorldRaidBossComplete",
                ScreenLooks.Localize("UI_Toast_WorldRaidBossComplete", groupInfo.GetWorldBossName()));
        else if (!fromAnswer)
            WorldRaidObject.ShowToastOnSync("WorldRaidBossKill");
        Raid.RequestShowOperator(groupInfo.GroupId, OperatorCondition.WorldRaidBossKill);
        Announce();
    }

    private void Announce()
    {
        // Saved before the clip is looked for, so that a state without a clip is also told only
        // once.
        ClientSaveDataRepository.Instance.Get<WorldRaidSaveData>().SetAppearState(groupInfo!.GroupId, CurrentAppearState);
        if (ClipOf(CurrentAppearState) is not AnimationClip clip)
            return;
        AniInfo.AniName = clip.Name;
        AniInfo.NeedPlay = true;
        AniInfo.AniType = CurrentAppearState;
    }

    /// <summary>A clip's name ends with the state that it leads to, where the place names no other.</summary>
    private AnimationClip? ClipOf(BossAppearState state)
    {
        // World looks for a name ending in "_World". ScenarioClip replaces the whole ending,
        // underscore included. Case matters, and the first match in the order of Clips wins.
        var end = state == BossAppearState.Scenario && ScenarioClip != "" ? ScenarioClip : $"_{state}";
        foreach (var clip in UIAni.Clips)
            if (clip.Name.EndsWith(end, StringComparison.Ordinal))
                return clip;
        return null;
    }

    /// <summary>One that is to surprise isn't seen before; and not while those before him still leave.</summary>
    public bool CheckHideToSpawn(List<UIWorldRaidZoneBalloon> allBalloons) => IsHideBeforeSpawn()
        && (CurrentAppearState == BossAppearState.Ready || AniInfo.NeedPlay && WaitsFor(allBalloons));

    /// <summary>
    /// True while a boss whom this one replaces still has a clip to play. An id without a balloon
    /// in the list holds nothing up.
    /// </summary>
    public bool WaitsFor(List<UIWorldRaidZoneBalloon> allBalloons) => GetAnotherBossKilledIds()
        .Exists(id => allBalloons.Find(balloon => balloon.GetBalloonGroupId() == id) is { AniInfo.NeedPlay: true });

    // The way to him.

    /// <summary>The first tap on a balloon that is behind the times only asks the server.</summary>
    public void OnClickButton()
    {
        // IsWaitSpawn lies on the shared raid object, so one open question blocks the taps on all
        // balloons.
        if (Raid.IsWaitSpawn || seasonInfo == null || groupInfo == null)
            return;
        // Asks only if the state has moved on and the boss has spawned by the server's clock;
        // otherwise the popup opens with the state that the balloon shows.
        if (Raid.GetCurrentBossAppearState(seasonInfo, groupInfo) != CurrentAppearState
            && seasonInfo.IsBossSpawn(ServerClock.Now, groupInfo.GroupId))
            AskForSpawn(seasonInfo.SeasonId);
        else
            Raid.OpenBossEnterPopup(seasonInfo, groupInfo, CurrentAppearState);
    }

    private static void AskForSpawn(long seasonId)
    {
        // Set before the request goes out, so that a second tap can't send another; the callback
        // takes it back.
        Raid.IsWaitSpawn = true;
        NetworkTaskManager.Request(new WorldRaidBossListNetworkTask
        {
            RequestOnlyWorldBossData = true,
            SeasonId = seasonId,
            Sync = WorldRaidBossListNetworkTask.SyncType.Auto,
        }, static _ =>
        {
            Raid.IsWaitSpawn = false;
            Raid.EndCollectOperatorOrder();
        });
    }

    // How long he stays.

    /// <summary>Counts on while its tag is shown.</summary>
    private void SetRemainTime()
    {
        // SetTagCollection has just lit the time tag, so it is put out again when the season isn't
        // open. A balloon that isn't active starts no countdown; the next SetTagCollection for
        // World tries again.
        if (seasonInfo?.IsSeasonOpen(ServerClock.Now) != true)
            TagCollection.SetTimeTagEnable(false);
        else if (ActiveAndEnabled)
            countdown = StartRoutine(WorldRaidTexts.CoRemainTimer(TagCollection.RemainTime, seasonInfo, bossGroupId));
    }
}
