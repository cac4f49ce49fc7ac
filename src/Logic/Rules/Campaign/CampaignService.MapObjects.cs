/*
 * Applies the effect of the strategy object on a unit's tile to the running save. Arrive calls
 * HandleStrategyObject once the tile events have run; it finds the object and its data, picks the
 * effect by type, then removes a disposable object. A switch takes a longer path:
 * SwitchTileMovability finds its targets, flips both groups on the map and saves the tile states.
 * The effects change save, while the records of them go to saveClone.
 */
namespace Zorv.Rules;

/// <summary>What lies on a strategy map, and what it does for the team that stops there.</summary>
public static partial class CampaignService
{
    /// <summary>False when nothing is there.</summary>
    public static bool HandleStrategyObject(HexaUnit unit, HexLocation location, HexaTileMap map, CampaignMainStageSaveDB? save,
        CampaignMainStageSaveDB? saveClone, out Strategy? touched, out List<ParcelInfo>? parcels)
    {
        parcels = null;
        touched = save == null ? null : FindStrategyObject(save, location);
        if (save == null || touched == null)
            return false;
        var campaign = DataManager.Need<CampaignData>();
        // Without data for its id the object has no effect and the result is false, though touched
        // is still set.
        if (!campaign.TryGetStrategyObjectData(touched.Id, out var data))
            return false;
        // A type with no case below has no effect of its own, but still reaches the Disposable
        // check and counts as handled.
        switch (data!.Type)
        {
            case StrategyObjectType.Heal:
                HealByStrategyObject(unit, data.HealValue);
                break;
            case StrategyObjectType.StatBuff:
                BuffByStrategyObject(unit, data.BuffId, save, saveClone);
                break;
            case StrategyObjectType.Parcel or StrategyObjectType.ParcelOneTimePerAccount:
                // Rewards are keyed by EntityId, so two boxes with the same data each give theirs.
                // On a second stop parcels stays null and the history gets no new entry.
                save.StrategyObjectRewards ??= [];
                // A box that stays gives once.
                if (!save.StrategyObjectRewards.TryAdd(touched.EntityId, [.. data.ParcelInfos]))
                    break;
                parcels = save.StrategyObjectRewards[touched.EntityId];
                if (data.Type == StrategyObjectType.ParcelOneTimePerAccount)
                    save.StrategyObjectHistory.Add(data.Id);
                break;
            case StrategyObjectType.Observatory:
                ActivateObservatoryObject(map, save, saveClone, touched);
                break;
            case StrategyObjectType.EnemySpawn:
                // A spawner goes whatever its Disposable says, and the return skips the check
                // below. Once gone, it sends no more enemies in ProcessStrategyObjectEndTurn.
                save.StrategyObjects.Remove(touched.EntityId);
                return true;
            case StrategyObjectType.SwitchToggle:
                SwitchTileMovability(campaign, map, save, saveClone, touched);
                break;
            case StrategyObjectType.None or StrategyObjectType.Skill or > StrategyObjectType.FixedStart04:
                throw new NotImplementedException($"{data.Type}");
        }
        if (data.Disposable)
            save.StrategyObjects.Remove(touched.EntityId);
        return true;
    }

    public static Strategy? FindStrategyObject(CampaignMainStageSaveDB save, HexLocation location) => save.FindStrategyObject(location);

    /// <summary>Once at a time: it doesn't add up, nor last longer.</summary>
    public static void BuffByStrategyObject(HexaUnit? unit, long buffId, CampaignMainStageSaveDB? save, CampaignMainStageSaveDB? saveClone)
    {
        if (unit == null || save == null)
            return;
        unit.BuffInfos ??= [];
        // An unknown buff id is never added. TryAdd comes last, so only a new buff writes a
        // record: taken on turn 2 and met again on turn 4, it keeps turn 2 and no second record
        // follows.
        if (DataManager.Need<CampaignData>().GetStrategyBuff(buffId) != null && unit.BuffInfos.TryAdd(buffId, save.CurrentTurn))
            AddDisplayInfo(null, saveClone, HexaDisplayType.StatBuff, unit.EntityId, buffId, HexLocation.Zero, 0);
    }

    /// <summary>The fallen stay down.</summary>
    public static void HealByStrategyObject(HexaUnit? unit, int healValue)
    {
        // ToArray copies the entries first, because the loop writes to the dictionary it reads. A
        // null unit gives no entries. Clamp stops at the top: with 300 missing, a heal of 500 adds
        // 300.
        foreach (var (id, health) in (unit?.HpInfos ?? []).Where(static one => one.Value != 0).ToArray())
            unit!.HpInfos![id] = Math.Clamp(health + healValue, 0, BasisPoint.Multiplier);
    }

    public static void ActivateObservatoryObject(HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone,
        Strategy observatory)
    {
        if (observatory.Activated)
            return;
        // HandleStrategyObject hands this object out as touched, and SettleDisplayInfos copies the
        // flag from there.
        observatory.Activated = true;
        ClearFogOfWar(save.GetStageInfo(), map, save, saveClone, observatory);
    }

    /// <summary>One group of tiles opens, the other closes.</summary>
    public static void SwitchTileMovability(CampaignData? campaign, HexaTileMap? map, CampaignMainStageSaveDB? save,
        CampaignMainStageSaveDB? saveClone, Strategy? toggle)
    {
        if (toggle == null || campaign?.TryGetStrategyObjectData(toggle.Id, out var data) != true
            || !TryGetSwitchTargets(campaign, save, map, toggle, data, out var on, out var off))
            return;
        toggle.Activated = !toggle.Activated;
        // Each group flips from its own first tile, not from toggle.Activated. With the first
        // group open and the second closed, the first closes and the second opens.
        ToggleTileMovabilityByStrategyObjects(save, saveClone, map, on);
        ToggleTileMovabilityByStrategyObjects(save, saveClone, map, off);
        // CanNotMove has changed only on the map's tiles so far, so the states are saved once both
        // groups are done.
        SaveHexaTileStatesInCampaignStrategySaveDB(map, save);
    }

    public static bool TryGetSwitchTargets(CampaignData? campaign, CampaignMainStageSaveDB? save, HexaTileMap? map, Strategy? toggle,
        StrategyObjectData? data, out List<Strategy>? on, out List<Strategy>? off)
    {
        on = null;
        off = null;
        if (campaign == null || save?.StrategyObjects == null || map == null || toggle == null || data == null)
            return false;
        var targets = save.StrategyObjects.Values.Where(thing => thing.EntityId != toggle.EntityId && map.FindTile(thing.Location) != null
            && campaign.TryGetStrategyObjectData(thing.Id, out var other) && other!.SwithId == data.SwithId).ToLookup(static thing =>
                thing.Type);
        // A lookup gives an empty group for a type it lacks, so from here on both lists are
        // non-null, even when the result is false.
        on = [.. targets[StrategyObjectType.SwitchMovableWhenToggleOn]];
        off = [.. targets[StrategyObjectType.SwitchMovableWhenToggleOff]];
        return on.Count + off.Count > 0;
    }

    /// <summary>The whole group follows its first tile.</summary>
    public static void ToggleTileMovabilityByStrategyObjects(CampaignMainStageSaveDB? save, CampaignMainStageSaveDB? saveClone,
        HexaTileMap? map, List<Strategy>? group)
    {
        if (save == null || saveClone == null || map == null || group is not { Count: > 0 }
            || map.FindTile(group[0].Location) is not HexaTile first)
            return;
        // Read once, before the loop changes the first tile. For an open tile followed by a closed
        // one, isClosed is true and both end up closed.
        var isClosed = !first.CanNotMove;
        foreach (var tile in group.Select(thing => map.FindTile(thing.Location)).OfType<HexaTile>())
        {
            tile.CanNotMove = isClosed;
            // Settle reads this parameter back: 1 closes the tile, 0 opens it.
            AddDisplayInfo(null, saveClone, HexaDisplayType.SetTileMovablity, 0, 0, tile.Location, isClosed ? 1 : 0);
            if (isClosed)
                ClearTile(map, save, saveClone, tile);
        }
    }

    // Healing for money, wherever a team stands.

    /// <summary>Only where much is missing, and only for somebody that is there.</summary>
    public static bool CanStarategyMapHeal(CampaignMainStageSaveDB? save, long echelonEntityId, long characterId) =>
        save?.FindHexaUnitFromAlly(echelonEntityId)?.HpInfos?.TryGetValue(characterId, out var health) == true
        && health <= ConstData.StrategyData.CanHealHpRate;

    /// <summary>None when all heals of the day are used.</summary>
    public static ParcelCost? StarategyMapHealCost(long healCount) => ConstData.StrategyData is var constants
        && healCount >= 0 && healCount < constants.HealCostAmountLength
        ? new ParcelCost(new ParcelInfo(constants.HealCostType, constants.HealCostAmount((int)healCount))) : null;

    /// <summary>What lies on a stage's map to be taken once; none when it has been taken.</summary>
    public static ParcelInfo? FindObtainableStrategyReward(IEnumerable<StrategyObjectHistoryDB>? histories, long stageId) =>
        histories?.Any(history => history.StrategyObjectId == stageId) != true
        && DataManager.Need<CampaignData>().TryGetStrategyObject(stageId, out var row)
            ? new ParcelInfo(row.StrategyRewardParcelType, row.StrategyRewardID, row.StrategyRewardAmount) : null;
}
