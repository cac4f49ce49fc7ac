namespace Zorv.Accounts;

/// <summary>
/// One team. A slot holds a character's server id, 0 when it is empty, or the negated table id of a character that a stage lends.
/// </summary>
public sealed class EchelonObject : IEquatable<EchelonObject>
{
    private const int MainSlots = 4, SupportSlots = 2;

    /// <summary>An empty one, without a record as long as the server never sent one.</summary>
    public EchelonObject()
    {
    }

    public EchelonObject(EchelonDB db)
    {
        DB = db;
        EchelonEntityId = db.EchelonNumber;
        Fill(MainServerId, db.MainSlotServerIds);
        Fill(SupportServerId, db.SupportSlotServerIds);
        TacticSupportServerId = db.TSSServerId;
        LeaderServerId = db.LeaderServerId;
        MulliganUniqueIds = [.. db.SkillCardMulliganCharacterIds];
    }

    /// <summary>A preset names table ids; one that the player doesn't own leaves the slot empty.</summary>
    public EchelonObject(EchelonPresetDB presetDB)
    {
        Fill(MainServerId, [.. presetDB.StrikerUniqueIds.Select(FindOwned)]);
        Fill(SupportServerId, [.. presetDB.SpecialUniqueIds.Select(FindOwned)]);
        LeaderServerId = presetDB.StrikerUniqueIds.Contains(presetDB.LeaderUniqueId) ? FindOwned(presetDB.LeaderUniqueId) : 0;
        MulliganUniqueIds = [.. presetDB.MulliganUniqueIds ?? []];
    }

    /// <summary>A team that a stage lends.</summary>
    public EchelonObject(FixedEchelonData fixedEchelonData)
    {
        FixedEchelonId = fixedEchelonData.FixedEchelonSettingId;
        EchelonEntityId = fixedEchelonData.EchelonId;
        var row = DataManager.Need<FixedEchelonSettingData>().GetData(FixedEchelonId);
        Fill(MainServerId, [.. row.GetMainCharacterIDArray().Select(static id => -id)]);
        Fill(SupportServerId, [.. row.GetSupportCharacterIDArray().Select(static id => -id)]);
        LeaderServerId = MainServerId[row.MainLeaderSlot];
        DB = new EchelonDB(ZorvAccount.Instance.AccountInfo.AccountServerId)
        {
            EchelonNumber = EchelonEntityId,
            LeaderServerId = LeaderServerId,
        };
        DB.TryResetMain([.. MainServerId]);
        DB.TryResetSupport([.. SupportServerId]);
    }

    /// <summary>The record of a team that is stationed somewhere leaves the borrowed student's place empty.</summary>
    public EchelonObject WithAssist(ClanAssistUseInfo? assist)
    {
        if (assist == null)
            return this;
        var slots = assist.EchelonSlotType switch
        {
            0 => MainServerId,
            1 => SupportServerId,
            var type => throw new NotSupportedException($"Borrowed characters have no places of the kind {type}."),
        };
        slots[assist.EchelonSlotIndex] = assist.CharacterDBId;
        return this;
    }

    private static void Fill(long[] slots, IReadOnlyList<long> ids)
    {
        for (var i = 0; i < slots.Length && i < ids.Count; i++)
            slots[i] = ids[i];
    }

    private static long FindOwned(long uniqueId) =>
        uniqueId == 0 ? 0 : ZorvAccount.Instance.CharacterInventory.FindObjectsSameUniqueId(uniqueId)?[0].ServerId ?? 0;

    public EchelonDB? DB { get; }

    /// <summary>Its number within its type, from 1.</summary>
    public long EchelonEntityId { get; set; }

    public long TacticSupportServerId { get; set; }

    public long LeaderServerId { get; set; }

    public long[] MainServerId { get; } = new long[MainSlots];

    public long[] SupportServerId { get; } = new long[SupportSlots];

    /// <summary>Whose cards are in the hand when a battle begins.</summary>
    public List<long> MulliganUniqueIds { get; } = [];

    /// <summary>0 for a team of the player's own.</summary>
    public long FixedEchelonId { get; }

    private IEnumerable<long> Slots => MainServerId.Concat(SupportServerId);

    public List<long> AllCharacterServerIds => [.. Slots.Where(static id => id != 0)];

    public bool IsFull() => !Slots.Contains(0);

    public bool IsEmpty() => Slots.All(static id => id == 0);

    /// <summary>Whether both send the same team; the order of the first cards doesn't matter.</summary>
    public bool Equals(EchelonObject? other) => other is not null
        && (EchelonEntityId, TacticSupportServerId, LeaderServerId) == (other.EchelonEntityId, other.TacticSupportServerId,
            other.LeaderServerId)
        && Slots.SequenceEqual(other.Slots)
        && MulliganUniqueIds.Count == other.MulliganUniqueIds.Count && MulliganUniqueIds.TrueForAll(other.MulliganUniqueIds.Contains);

    public override bool Equals(object? obj) => Equals(obj as EchelonObject);

    public override int GetHashCode() => HashCode.Combine(EchelonEntityId, TacticSupportServerId, LeaderServerId);
}
