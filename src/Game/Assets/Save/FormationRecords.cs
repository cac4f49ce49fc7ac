/*
 * Keeps an account's recent battle line-ups and a few small settings as client save records.
 * SaveRecentBattleEchelon turns an echelon into a preset, looks for the same line-up among the
 * slots and shifts the others so that the fresh one stands in slot 0. The other records are plain
 * public fields; whoever sets one calls Save afterwards, since a changed field alone does not
 * reach the disk.
 */
namespace Zorv.Assets;

/// <summary>The echelons that were last taken into battle, the newest in slot 0. A slot may be empty.</summary>
public sealed class FormationPresetSaveData : ClientSaveData
{
    public const int recentTabIndex = -1;

    public Dictionary<int, EchelonPresetDB?>? echelonPresetDBs { get; set; } = [];

    private static int SlotCount => ConstData.CommonData.FormationPresetRecentNumberOfEchelon;

    /// <summary>
    /// The count must equal the constant, so changing the number of slots empties the history at
    /// the next load.
    /// </summary>
    public override bool Validate() =>
        echelonPresetDBs?.Count == SlotCount
        && echelonPresetDBs.Values.Any(static preset => preset is null or { GroupIndex: recentTabIndex });

    public override void SetDefaultData() =>
        echelonPresetDBs = Enumerable.Range(0, SlotCount).ToDictionary(static slot => slot, static _ => (EchelonPresetDB?)null);

    public void SaveRecentBattleEchelon(EchelonObject echelon, EchelonType echelonType)
    {
        var fresh = CreateDB(echelon);
        fresh.Label = string.Format(DataManager.Need<LocalizeData>().GetText("UI_Popup_FormationPreset_UsedEchelon"),
            EchelonListObject.GetEchelonName(echelonType));
        var slots = echelonPresetDBs ??= [];
        // What stands before the old copy moves one place up; without a copy the oldest leaves.
        var same = CheckSamePresetDB(fresh);
        // Runs downwards so that each slot is read before it is overwritten. With 5 full slots and
        // no copy, 3 moves to 4, 2 to 3 and so on, and the old slot 4 is lost; with a copy in slot
        // 2 only 1 and 0 move, while 3 and 4 stay.
        for (var slot = same >= 0 ? same : Math.Min(slots.Count, SlotCount - 1); slot > 0; slot--)
            slots[slot] = slots.GetValueOrDefault(slot - 1);
        slots[0] = fresh;
        Save();
    }

    public static EchelonPresetDB CreateDB(EchelonObject echelon)
    {
        long[] strikers = [.. echelon.MainServerId.Select(UniqueIdOf)];
        // An empty slot in MainServerId is 0 as well, so a missing leader must not be searched
        // for. The index also fits strikers, because UniqueIdOf keeps an entry for empty slots.
        var leader = echelon.LeaderServerId == 0 ? -1 : Array.IndexOf(echelon.MainServerId, echelon.LeaderServerId);
        return new(recentTabIndex, 0)
        {
            StrikerUniqueIds = strikers,
            SpecialUniqueIds = [.. echelon.SupportServerId.Select(UniqueIdOf)],
            LeaderUniqueId = leader < 0 ? 0 : strikers[leader],
            MulliganUniqueIds = [.. echelon.MulliganUniqueIds],
        };
    }

    /// <summary>Borrowed students stay in their slots: her own one may stand there the next time.</summary>
    private static long UniqueIdOf(long serverId) => serverId == 0 ? 0
        : (ZorvAccount.Instance.CharacterInventory.Find(serverId)
            ?? ZorvAccount.Instance.ClanAssistInventory.FindAssist(serverId))?.UniqueId ?? 0;

    /// <summary>-1 when no slot holds the same formation.</summary>
    public int CheckSamePresetDB(EchelonPresetDB preset)
    {
        // Places matter for strikers and specials; the leader is not compared. Mulligans count
        // only when both sides have some: stored 1, 2 matches asked 2, but not asked 2, 3.
        foreach (var (slot, stored) in echelonPresetDBs ?? [])
            if (stored != null && Same(stored.StrikerUniqueIds, preset.StrikerUniqueIds)
                && Same(stored.SpecialUniqueIds, preset.SpecialUniqueIds)
                && (stored.MulliganUniqueIds is not { Count: > 0 } known || preset.MulliganUniqueIds is not { Count: > 0 } asked
                    || asked.TrueForAll(known.Contains)))
                return slot;
        return -1;

        static bool Same(long[]? a, long[]? b) => (a ?? []).AsSpan().SequenceEqual(b ?? []);
    }
}

public sealed class FormationCharEditSettingsSaveData : ClientSaveData
{
    public bool SmallScrollView;

    public override void SetDefaultData() => SmallScrollView = false;
}

public sealed class CommonSaveData : ClientSaveData
{
    public bool CampaignAutoTurnEnd = true;
    public bool CampaignTacticSkip;

    /// <summary>
    /// Load does not call this, since the base Validate accepts the record. A new record takes the
    /// initialisers above, so keep both alike.
    /// </summary>
    public override void SetDefaultData() => (CampaignAutoTurnEnd, CampaignTacticSkip) = (true, false);
}

public sealed class ProgressCampaign : ClientSaveData
{
    public bool IsProgress;

    public override void SetDefaultData() => IsProgress = false;
}

/// <summary>The last rank that was seen.</summary>
public sealed class ArenaClientSaveData : ClientSaveData
{
    public long Rank;

    public override void SetDefaultData() => Rank = 0;
}
