/*
 * Picks out teams by type, map or member and judges whether a team may be saved or sent out.
 * CheckSaveEchelonRequestValidity goes from the number over the slots to the members and returns
 * the first error it meets, with IsEchelonNumberValid supplying the range for the type.
 * CheckDutyAvailableEchelon is a separate and stricter question about leaders and members: a team
 * without a leader can be saved but not sent out.
 */
namespace Zorv.Rules;

/// <summary>Teams: their members, and which of them may be saved or sent out.</summary>
public static partial class EchelonDBService
{
    private const int MainSlots = 4;
    private const int SupportSlots = 2;

    public static IEnumerable<EchelonDB> Filter(IEnumerable<EchelonDB> echelonDBs, EchelonType statusFlag) =>
        echelonDBs.Where(echelon => echelon.EchelonType == statusFlag);

    /// <summary>The teams that stand on a stage's map, in the order in which they were placed.</summary>
    public static IEnumerable<EchelonDB> FilterAssigned(IEnumerable<EchelonDB> echelonDBs, CampaignMainStageSaveDB? saveDataDB) =>
        (saveDataDB?.EchelonInfos?.Keys ?? Enumerable.Empty<long>())
        .Select(number => echelonDBs.FirstOrDefault(echelon => echelon.EchelonNumber == number)).OfType<EchelonDB>();

    public static bool Contains(IEnumerable<EchelonDB> echelonDBs, long targetCharacterServerId) =>
        echelonDBs.Any(echelon => echelon.ContainsCharacter(targetCharacterServerId));

    public static bool Contains(IEnumerable<EchelonDB> echelonDBs, CharacterDB character) => Contains(echelonDBs, character.ServerId);

    /// <summary>
    /// One id in one team is enough; an empty list of ids gives false.
    /// </summary>
    public static bool Contains(IEnumerable<EchelonDB> echelonDBs, IEnumerable<long> characterIds) =>
        characterIds.Any(id => Contains(echelonDBs, id));

    /// <param name="characterDBs">What the account owns, support units among them.</param>
    public static WebAPIErrorCode CheckSaveEchelonRequestValidity(EchelonDB? requestEchelonDB, IEnumerable<CharacterDB> characterDBs)
    {
        if (requestEchelonDB is null)
            return WebAPIErrorCode.EchelonEmptyNotAcceptable;
        // A type that has no teams makes this call throw, so it does not come back as an error
        // code.
        if (!IsEchelonNumberValid(requestEchelonDB))
            return WebAPIErrorCode.EchelonNotFound;
        // Counts slots and not members, so empty slots with an id of 0 count as well.
        if (requestEchelonDB.MainSlotServerIds.Count > MainSlots || requestEchelonDB.SupportSlotServerIds.Count > SupportSlots)
            return WebAPIErrorCode.EchelonSlotOverMaxCount;
        var members = requestEchelonDB.AllCharacterServerIds;
        // Outside the arena an empty team is valid, which lets a team be cleared. It returns here,
        // before the checks of squads and leader.
        if (members.Count == 0)
            return requestEchelonDB.EchelonType is EchelonType.ArenaAttack or EchelonType.ArenaDefence
                ? WebAPIErrorCode.EchelonEmptyNotAcceptable : WebAPIErrorCode.None;
        // Looks for a character used twice within this request; the account's other teams are not
        // compared here.
        if (members.Distinct().Count() != members.Count)
            return WebAPIErrorCode.EchelonAssignCharacterOnOtherEchelon;
        // Maps server ids to unique ids for SquadOf. A character who is not owned or has no data
        // row gets the squad None, which fits no slot, so the request is refused as a wrong type.
        var owned = characterDBs.FirstBy(static character => character.ServerId, static character => character.UniqueId);
        // An id of 0 is an empty slot or an unset leader and passes. A leader who is set must be
        // one of the members.
        var isInOrder = requestEchelonDB.MainSlotServerIds.TrueForAll(id => id == 0 || SquadOf(id) == SquadType.Main)
            && requestEchelonDB.SupportSlotServerIds.TrueForAll(id => id == 0 || SquadOf(id) == SquadType.Support)
            && (requestEchelonDB.TSSServerId == 0 || SquadOf(requestEchelonDB.TSSServerId) == SquadType.TSS)
            && (requestEchelonDB.LeaderServerId == 0 || members.Contains(requestEchelonDB.LeaderServerId));
        return isInOrder ? WebAPIErrorCode.None : WebAPIErrorCode.EchelonTypeNotAcceptable;

        SquadType SquadOf(long serverId) =>
            owned.TryGetValue(serverId, out var id) && DataManager.Need<CharacterData>().TryGetCharacterData(id, out var row)
            ? row.SquadType : SquadType.None;
    }

    /// <summary>How many teams of a type an account has.</summary>
    public static int CountOf(EchelonType type) => type switch
    {
        EchelonType.ArenaAttack or EchelonType.ArenaDefence => 1,
        EchelonType.WeekDungeonChaserA or EchelonType.WeekDungeonChaserB or EchelonType.WeekDungeonChaserC or EchelonType.WeekDungeonBlood
            or EchelonType.WeekDungeonFindGift => 1,
        EchelonType.SchoolDungeonA or EchelonType.SchoolDungeonB or EchelonType.SchoolDungeonC => 1,
        _ => 4,
    };

    /// <summary>Numbers begin at 1 and end with the teams that the type allows.</summary>
    public static bool IsEchelonNumberValid(EchelonDB requestEchelonDB)
    {
        var constants = ConstData.StrategyData;
        // Arms are tried from the top, so the range near the end only receives types that no arm
        // above it names. A new type outside that range needs an arm of its own, or it ends in the
        // exception.
        var count = requestEchelonDB.EchelonType switch
        {
            EchelonType.Adventure => constants.AdventureEchelonCount,
            EchelonType.Raid or EchelonType.EliminateRaid01 or EchelonType.EliminateRaid02 or EchelonType.EliminateRaid03 =>
                constants.RaidEchelonCount,
            EchelonType.Scenario or EchelonType.StoryStrategyStage => constants.StoryEchelonCount,
            EchelonType.EventContent => constants.EventContentEchelonCount,
            EchelonType.TimeAttack => constants.TimeAttackDungeonEchelonCount,
            EchelonType.WorldRaid => constants.WorldRaidEchelonCount,
            EchelonType.Conquest => constants.ConquestEchelonCount,
            >= EchelonType.ArenaAttack and <= EchelonType.ConquestManage => constants.DefaultEchelonCount,
            var type => throw new NotSupportedException($"There are no teams of type {type}."),
        };
        return requestEchelonDB.EchelonNumber >= 1 && requestEchelonDB.EchelonNumber <= count;
    }

    public static WebAPIErrorCode CheckDutyAvailableEchelon(EchelonDB? echelonDB)
    {
        // Members are tested before the leader, so a team with neither is reported as empty.
        if (echelonDB is null || echelonDB.BattleCharacterServerIds.Count == 0)
            return WebAPIErrorCode.EchelonEmptyNotAcceptable;
        return echelonDB.LeaderServerId == 0 ? WebAPIErrorCode.EchelonEmptyLeader : WebAPIErrorCode.None;
    }

    /// <summary>
    /// Length counts UTF-16 units, so an emoji outside the basic plane takes at least 2.
    /// </summary>
    public static int CalcEchelonPresetLabelLength(string text) => text.Length;

    /// <summary>Whose skill cards are in the first hand.</summary>
    public static List<long> GenerateMulliganCharacterIdList(EchelonDB echelonDB, IEnumerable<AssistCharacterDB>? assistCharacterDBs) =>
        [.. echelonDB.SkillCardMulliganCharacterIds
            ?? [], .. (assistCharacterDBs ?? []).Where(static assist => assist.IsMulligan).Select(static assist => assist.UniqueId)];

    /// <summary>True when the characters break a content's rule, as an empty team does.</summary>
    public static bool ContainValidEchelonConstraintList(IEnumerable<long>? characterUniqueIds, IEnumerable<long>? blackListCharacterIds,
        IEnumerable<long>? availableCharacterIds)
    {
        // One banned character is enough to break the rule, and the test for an empty team must
        // come first because Intersect fails on null.
        if (characterUniqueIds.IsNullOrEmpty() || blackListCharacterIds?.Intersect(characterUniqueIds).Any() == true)
            return true;
        // An absent or empty list of available characters sets no limit. With 1, 2 and 3
        // available, a team of 1 and 4 leaves 4 over and gives true.
        return !availableCharacterIds.IsNullOrEmpty() && characterUniqueIds.Except(availableCharacterIds).Any();
    }
}
