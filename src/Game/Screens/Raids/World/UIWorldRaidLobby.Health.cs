/*
 * Keeps the shown health of the shared bosses moving between two server answers. CoAutoSyncLobby
 * notes the known health, asks the server, compares in TakeHealth and, if a boss was hurt, sends
 * out values from Estimate that step down towards the new health. worldBossBackupHpDic holds the
 * health from before the request, WorldBossClientFakeHPDic the value to show now, which a popup
 * opened in between gets through RequestEnterPopupCallBack. StopAutoSync ends the loop and empties
 * both.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The health of the shared bosses, as the lobby shows it between two answers.</summary>
public sealed class WorldBossHpFakeSyncCallBackMessage(Dictionary<long, long> worldBossClientFakeHPDic) : BaseMessage
{
    public Dictionary<long, long> WorldBossClientFakeHPDic { get; } = worldBossClientFakeHPDic;

    public bool TryGetHp(long groupId, out long hp) => WorldBossClientFakeHPDic.TryGetValue(groupId, out hp);
}

/// <summary>A boss's popup stands: what was waiting to be shown in it may begin.</summary>
public sealed class EnterPopupOpenedCallBackMessage : BaseMessage;

// The server is asked now and then; between two answers the health goes down in steps, from what was shown towards what was told.
public sealed partial class UIWorldRaidLobby
{
    private readonly Dictionary<long, long> worldBossBackupHpDic = [];
    private Routine? autoSync;

    public Dictionary<long, long> WorldBossClientFakeHPDic { get; } = [];

    private static long ServerTerm => Math.Max(1, ConstData.CombatData.WorldRaidAutoSyncTermSecond);

    /// <summary>
    /// At least 1, because Estimate divides by it and a step of 0 would keep the loop in
    /// CoAutoSyncLobby from ending.
    /// </summary>
    private static long ClientTerm => Math.Max(1, ConstData.CombatData.WorldRaidBossHpDecreaseTerm);

    /// <summary>
    /// Built anew at each read, so a loop over it may write to the other dictionaries. Bosses
    /// without a WorldBossDB are left out, and a GroupId that came twice would throw.
    /// </summary>
    private static Dictionary<long, long> Health => (Raid.BossListInfoDB ?? []).Where(static boss => boss.WorldBossDB != null)
        .ToDictionary(static boss => boss.GroupId, static boss => boss.WorldBossDB!.HP);

    /// <summary>A boss's popup has opened, and knows no health yet.</summary>
    public void RequestEnterPopupCallBack()
    {
        TellHealth();
        MessagingSystem.Instance.TriggerMessage(new EnterPopupOpenedCallBackMessage());
    }

    /// <summary>
    /// Hands out the live dictionary, not a copy: a listener that keeps it will see later steps,
    /// and one that writes to it changes the lobby's own values.
    /// </summary>
    public void TellHealth() => MessagingSystem.Instance.TriggerMessage(new WorldBossHpFakeSyncCallBackMessage(WorldBossClientFakeHPDic));

    public void SetWorldBossHpOnEnter()
    {
        foreach (var (group, health) in Health)
            WorldBossClientFakeHPDic[group] = health;
        foreach (var zone in OpenedZones)
            zone.SetWorldBossHpOnEnter(WorldBossClientFakeHPDic);
    }

    public void SetWorldBossHpOnSync()
    {
        // Unlike on entry, the told values go straight to the zones and WorldBossClientFakeHPDic
        // stays as it is. With nothing told, the zones aren't called.
        if (Health is { Count: > 0 } told)
            foreach (var zone in OpenedZones)
                zone.SetWorldBossHpOnSync(told);
    }

    private void StartAutoSync(WorldRaidSeasonInfo season)
    {
        // The old loop is stopped first, so that two don't ask the server side by side.
        StopRoutine(autoSync);
        autoSync = StartRoutine(CoAutoSyncLobby(season));
    }

    private void StopAutoSync()
    {
        StopRoutine(autoSync);
        autoSync = null;
        worldBossBackupHpDic.Clear();
        WorldBossClientFakeHPDic.Clear();
    }

    private IEnumerator CoAutoSyncLobby(WorldRaidSeasonInfo season)
    {
        yield return new WaitRealSeconds(ServerTerm);
        while (true)
        {
            if (!season.IsSeasonLivePeriod(ServerClock.Now) && !season.CanPlayNotSeasonTime)
            {
                UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
                    popup.InitializeWithKey("POPUP_TEXT_WORLDRAIDSEASON_SEASONEND", static () => UIManager.Instance.ToLobby(null)));
                yield break;
            }
            // Noted before the request, because the answer changes what Health reads and
            // TakeHealth needs the old value to compare.
            foreach (var (group, health) in Health)
                worldBossBackupHpDic[group] = health;
            Raid.StartCollectOperatorOrder();
            yield return NetworkTaskManager.Send(new WorldRaidBossListNetworkTask
            {
                SeasonId = season.SeasonId,
                RequestOnlyWorldBossData = true,
                Sync = WorldRaidBossListNetworkTask.SyncType.Auto,
            });
            var isDamaged = TakeHealth();
            Raid.EndCollectOperatorOrder();
            if (!isDamaged)
            {
                yield return new WaitRealSeconds(ServerTerm);
                continue;
            }
            WorldRaidObject.ShowToastOnSync("WorldRaidHPAutoRefresh");
            // With a server term of 10 and a client term of 3 the steps come at 0, 3, 6 and 9.
            // Their waits stand in for the single wait of a round without damage.
            for (var passed = 0L; passed < ServerTerm; passed += ClientTerm)
            {
                MessagingSystem.Instance.TriggerMessage(new WorldBossHpFakeSyncCallBackMessage(Estimate(passed)));
                yield return new WaitRealSeconds(ClientTerm);
            }
        }
    }

    /// <summary>A boss that wasn't known before counts as unharmed.</summary>
    private bool TakeHealth()
    {
        var isDamaged = false;
        foreach (var (group, health) in Health)
        {
            // When a boss was hurt, the first Estimate writes over this value before the routine
            // waits again.
            WorldBossClientFakeHPDic[group] = Math.Max(0, health);
            if (health < 1)
            {
                worldBossBackupHpDic[group] = 0;
            }
            else if (worldBossBackupHpDic.TryGetValue(group, out var before) && before != health)
            {
                Raid.RequestShowOperator(group, OperatorCondition.WorldRaidBossDamaged);
                isDamaged = true;
            }
        }
        return isDamaged;
    }

    /// <summary>Never below what the server has told.</summary>
    private Dictionary<long, long> Estimate(long passed)
    {
        var shown = new Dictionary<long, long>();
        foreach (var (group, health) in Health)
        {
            if (health < 1)
            {
                WorldBossClientFakeHPDic[group] = 0;
                continue;
            }
            var isKnown = worldBossBackupHpDic.TryGetValue(group, out var before);
            if (!isKnown)
                before = DataManager.Need<WorldRaidData>().TryGetGroupInfo(group, out var info) ? info.WorldBossHP : health;
            // From 1000 to 700 with terms of 10 and 3, a step is 300 / 10 * 3 = 90. That gives
            // 910, 820, 730 and then 640, which Math.Max lifts to 700. The whole-number division
            // comes first, so its remainder is dropped from each step.
            var estimate = Math.Max(health, before - (before - health) / ServerTerm * ClientTerm * (passed / ClientTerm + 1));
            WorldBossClientFakeHPDic[group] = estimate;
            // A boss without an earlier value is stored for popups opened later, but left out of
            // this message.
            if (isKnown)
                shown[group] = estimate;
        }
        return shown;
    }
}
