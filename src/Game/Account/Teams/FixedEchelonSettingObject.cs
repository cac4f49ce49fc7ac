/*
 * Turns the table of prescribed teams into ready character objects, kept by team id in one
 * dictionary for main and one for support members, with the leader's table id in a third.
 * Initialize has to run after the table is loaded; until then the Find methods return null. Build
 * makes one list for each row and group, and a member that can't be built costs only its own slot.
 */
namespace Zorv.Accounts;

/// <summary>The characters that stages prescribe, whether or not the player owns them. Built once a run.</summary>
public sealed class FixedEchelonSettingObject
{
    public Dictionary<long, List<CharacterObject?>> FixedEchelonMainCharacterObjects { get; private set; } = [];

    public Dictionary<long, List<CharacterObject?>> FixedEchelonSupportCharacterObjects { get; private set; } = [];

    /// <summary>
    /// Has no entry for a team whose leader slot lies outside its main characters, so look it up
    /// with that in mind.
    /// </summary>
    public Dictionary<long, long> FixedEchelonSettingMainLeaderIDs { get; private set; } = [];

    /// <summary>Published whole: a login that breaks off leaves no half of it behind.</summary>
    public void Initialize()
    {
        // A filled main dictionary marks the work as done. Without the table nothing is stored, so
        // a later call tries again.
        if (FixedEchelonMainCharacterObjects.Count > 0
            || DataManager.Get<FixedEchelonSettingData>() is not FixedEchelonSettingData settings)
            return;
        var main = new Dictionary<long, List<CharacterObject?>>();
        var support = new Dictionary<long, List<CharacterObject?>>();
        var leaders = new Dictionary<long, long>();
        foreach (var row in settings.GetFixedEchelonSettingTable().Values)
        {
            main[row.FixedEchelonID] = Build(row.FixedEchelonID, row.GetMainCharacterIDArray(), row.MainGrade, row.MainLevel,
                row.MainExSkillLevel, row.MainNoneExSkillLevel, (row.MainEquipment1ID, row.MainEquipment1Level),
                (row.MainEquipment2ID, row.MainEquipment2Level), (row.MainEquipment3ID, row.MainEquipment3Level));
            support[row.FixedEchelonID] = Build(row.FixedEchelonID, row.GetSupportCharacterIDArray(), row.SupportGrade, row.SupportLevel,
                row.SupportExSkillLevel, row.SupportNoneExSkillLevel, (row.SupportEquipment1ID, row.SupportEquipment1Level),
                (row.SupportEquipment2ID, row.SupportEquipment2Level), (row.SupportEquipment3ID, row.SupportEquipment3Level));
            // With 4 main characters, the slots 0 to 3 name a leader; -1 or 4 leaves the team
            // without an entry.
            if (row.MainLeaderSlot >= 0 && row.MainLeaderSlot < row.MainCharacterIDLength)
                leaders[row.FixedEchelonID] = row.MainCharacterID(row.MainLeaderSlot);
        }
        // Plain assignments at the very end: an exception while the rows are read leaves all three
        // dictionaries as they were.
        FixedEchelonMainCharacterObjects = main;
        FixedEchelonSupportCharacterObjects = support;
        FixedEchelonSettingMainLeaderIDs = leaders;
    }

    private static List<CharacterObject?> Build(long echelon, long[] ids, Func<int, int> grade, Func<int, int> level,
        Func<int, int> exLevel, Func<int, int> otherLevel, params (Func<int, long> Id, Func<int, int> Level)[] equipment)
    {
        var members = new List<CharacterObject?>();
        // A place without an id gets a null instead of being skipped, so that the list index stays
        // the slot index: the ids 5, 0, 7 give a member, null and a member.
        for (var i = 0; i < ids.Length; i++)
            members.Add(ids[i] < 1 ? null : BuildMember(i));
        return members;

        CharacterObject? BuildMember(int slot)
        {
            // Caught for each slot, so one faulty entry doesn't stop the other slots or the rows
            // after it.
            try
            {
                // The table has a single level for all skills but the EX skill, so the same number
                // is passed for each of the others.
                var other = otherLevel(slot);
                var member = new CharacterObject(CharacterDBFactory.Create(0, ids[slot], grade(slot), level(slot), 0, 1, 0, other,
                    exLevel(slot), other, other, other, false, false, false, null));
                // Each pair holds table getters that are asked with the slot; an id of 0 or less
                // means that no piece is worn there.
                foreach (var (id, pieceLevel) in equipment)
                    if (id(slot) > 0)
                        member.FixedEquipmentSettings.Add(new EquipmentSetting(0, id(slot), pieceLevel(slot), 0));
                return member;
            }
            catch (Exception error)
            {
                Log.Error($"Slot {slot} of the prescribed team {echelon} stays empty", error);
                return null;
            }
        }
    }

    /// <summary>Null for a team that no table knows too.</summary>
    public CharacterObject? FindMainCharacterObject(long fixedEchelonId, long characterId) =>
        Find(FixedEchelonMainCharacterObjects, fixedEchelonId, characterId);

    public CharacterObject? FindSupportCharacterObject(long fixedEchelonId, long characterId) =>
        Find(FixedEchelonSupportCharacterObjects, fixedEchelonId, characterId);

    /// <summary>
    /// Empty places never match, not even for the id 0, because a null member has no id to compare.
    /// If a character stands in the team twice, the first one is returned.
    /// </summary>
    private static CharacterObject? Find(Dictionary<long, List<CharacterObject?>> teams, long fixedEchelonId, long characterId) =>
        teams.GetValueOrDefault(fixedEchelonId)?.Find(member => member?.UniqueId == characterId);
}
