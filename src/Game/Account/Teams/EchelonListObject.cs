/*
 * Holds three separate stores: a list of teams for each content type, the teams that the current
 * stage lends, and the saved formation groups. The lists are filled with empty teams in advance,
 * so team number n is found at index n - 1. Server records then replace single teams through Sync,
 * SetFixedEchelonObject replaces all lent teams together, and Forget empties the three stores.
 * Changes to a single preset or group write by index into PresetGroupDBs, so the preset list
 * response has to be taken over before them.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Accounts;

/// <summary>All teams of the account: by content and number, those that the current stage lends, and the saved formations.</summary>
public sealed class EchelonListObject : IAccountPart
{
    /// <summary>
    /// The key None is left out, so looking it up with the indexer throws, while TryGetEchelon
    /// answers false.
    /// </summary>
    private readonly Dictionary<EchelonType, List<EchelonObject>> container = [];
    private readonly Dictionary<long, EchelonObject> fixedEchelons = [];

    public EchelonListObject() => Initialize();

    /// <summary>By tab.</summary>
    public List<EchelonPresetGroupDB> PresetGroupDBs { get; private set; } = [];

    /// <summary>
    /// Hands out the live list, not a copy: a later Sync shows through it, and a change to it
    /// changes the account's teams.
    /// </summary>
    public List<EchelonObject> this[EchelonType type] => container[type];

    public void Initialize()
    {
        container.Clear();
        foreach (var type in Enum.GetValues<EchelonType>())
            if (type != EchelonType.None)
                container.Add(type, [.. Enumerable.Range(0, EchelonDBService.CountOf(type)).Select(static _ => new EchelonObject())]);
    }

    /// <summary>
    /// Initialize renews only the teams by type, so the lent teams and the preset groups are
    /// dropped here by hand. The recent formations on the device stay.
    /// </summary>
    public void Forget()
    {
        Initialize();
        fixedEchelons.Clear();
        PresetGroupDBs = [];
    }

    /// <summary>The first has the number 1.</summary>
    public EchelonObject GetEchelon(EchelonType echelonType, long entityId) => container[echelonType][checked((int)(entityId - 1))];

    public bool TryGetEchelon(EchelonType echelonType, long entityId, [NotNullWhen(true)] out EchelonObject? echelon)
    {
        // The range is checked on the long before the cast, so a huge number gives null instead of
        // wrapping round to a valid index. With 4 teams, the numbers 1 to 4 pass, while 0 and 5
        // don't. GetEchelon throws in those cases.
        echelon = container.TryGetValue(echelonType, out var echelons) && entityId >= 1 && entityId <= echelons.Count
            ? echelons[(int)entityId - 1] : null;
        return echelon != null;
    }

    public EchelonObject? GetFixedEchelon(long entityId) => fixedEchelons.GetValueOrDefault(entityId);

    public void Sync(EchelonListResponse response)
    {
        // Teams that the response doesn't name keep what they had.
        foreach (var db in response.EchelonDBs ?? [])
            Sync(db);
    }

    public void Sync(EchelonDB? db)
    {
        if (db == null || db.EchelonType == EchelonType.None)
            return;
        if (!TryGetEchelon(db.EchelonType, db.EchelonNumber, out _))
        {
            Log.Warning($"There is no {db.EchelonType} team {db.EchelonNumber}.");
            return;
        }
        // The object is replaced, not refilled: whoever kept the earlier one goes on seeing the
        // old slots. Team 3 goes to index 2.
        container[db.EchelonType][(int)db.EchelonNumber - 1] = new EchelonObject(db);
        // Told after the replacement, so that anyone who reads this list in response finds the new
        // team.
        if (db.EchelonType is EchelonType.ArenaAttack or EchelonType.ArenaDefence)
            ZorvAccount.Instance.OnArenaTeamChanged(db);
    }

    // Formations. One tab is kept on the device: the teams that fought last.

    private static bool IsRecentTab(int tabIndex) => tabIndex == ConstData.CommonData.FormationPresetNumberOfEchelonTab;

    private static FormationPresetSaveData Recent => ClientSaveDataRepository.Instance.Get<FormationPresetSaveData>();

    public void Sync(EchelonPresetListResponse response) => PresetGroupDBs = [.. response.PresetGroupDBs ?? []];

    /// <summary>
    /// Throws when no group with this index has arrived yet; nothing is added here.
    /// </summary>
    public void ChangePresetDB(EchelonPresetDB db) => PresetGroupDBs[db.GroupIndex][db.Index] = db;

    public void ChangePresetGroupDB(EchelonPresetGroupDB db) => PresetGroupDBs[db.GroupIndex] = db;

    /// <summary>
    /// Only a null label gives way to the number: group 0 is then shown as "1". An empty label is
    /// kept.
    /// </summary>
    public string GetPresetGroupDBLabel(int groupIndex) => PresetGroupDBs[groupIndex].GroupLabel ?? $"{groupIndex + 1}";

    /// <summary>
    /// A recent slot that was never saved gives null, as does a device without any saved teams. On
    /// the other tabs, a tab index outside the list throws.
    /// </summary>
    public EchelonPresetDB? GetEchelonPresetDB(int tabIndex, int presetIndex) =>
        IsRecentTab(tabIndex) ? Recent.echelonPresetDBs?.GetValueOrDefault(presetIndex) : PresetGroupDBs[tabIndex][presetIndex];

    public string GetPresetDBLabel(int tabIndex, int presetIndex)
    {
        // Only a missing preset on the recent tab has no label. One that exists but has a null
        // label gets the numbered text, so index 2 is shown as slot 3.
        var preset = GetEchelonPresetDB(tabIndex, presetIndex);
        if (preset == null && IsRecentTab(tabIndex))
            return "";
        return preset?.Label ?? string.Format(DataManager.Need<LocalizeData>().GetText("UI_Popup_FormationPreset_EchelonSlotNumber"),
            presetIndex + 1);
    }

    /// <summary>A team that the server doesn't know has not fought.</summary>
    public void SaveRecentBattleEchelon(EchelonType type, int echelonNumber)
    {
        // Numbers below 1 count as team 1; one beyond the last team still throws.
        if (GetEchelon(type, Math.Max(echelonNumber, 1)) is { DB: not null } echelon)
            Recent.SaveRecentBattleEchelon(echelon, type);
    }

    // The current stage.

    public void SetFixedEchelonObject(StoryStrategyStageInfo stageInfo) => SetFixedEchelons(stageInfo.FixedEchelonDataList ?? []);

    public void SetFixedEchelonObject(long fixedEchelonId) => SetFixedEchelons([new FixedEchelonData(1, fixedEchelonId, 0)]);

    private void SetFixedEchelons(FixedEchelonData[] echelons)
    {
        // Teams of different stages may share a number, and Add throws on a key that is already
        // there, so the previous stage's teams have to go first.
        fixedEchelons.Clear();
        foreach (var echelon in echelons)
            fixedEchelons.Add(echelon.EchelonId, new EchelonObject(echelon));
    }

    /// <summary>Full hit points for each main slot.</summary>
    public Dictionary<long, BasisPoint> MakeHpInfos(EchelonType echelonType, int echelonNumber, bool isFixedEchelon)
    {
        // An unknown lent team ends in an empty result, but an unknown team of the player's own
        // throws.
        var echelon = isFixedEchelon ? GetFixedEchelon(echelonNumber) : GetEchelon(echelonType, echelonNumber);
        // Empty slots are dropped before the dictionary is built, since two zeros would be the
        // same key twice: the slots 5, 0, 7, 0 give entries for 5 and 7. Lent characters keep
        // their negative ids.
        return (echelon?.MainServerId ?? []).Where(static id => id != 0).ToDictionary(static id => id, static _ => BasisPoint.One);
    }

    /// <summary>Puts a lent character into a slot: type 0 in front, 1 behind.</summary>
    public void SetAssistCharacterInfo(EchelonType echelonType, long entityId, int echelonSlotType, int echelonSlotIndex,
        AssistCharacterDB? assistCharacterDB)
    {
        if (assistCharacterDB == null || echelonSlotType is not (0 or 1))
            return;
        // Writes only into the slots; the server's record in DB stays as it was. The next Sync of
        // this team therefore removes the lent character again unless the new record names it.
        var echelon = GetEchelon(echelonType, entityId);
        (echelonSlotType == 1 ? echelon.SupportServerId
            : echelon.MainServerId)[echelonSlotIndex] = assistCharacterDB.AssistCharacterServerId;
    }

    /// <summary>Those that the server knows.</summary>
    public List<EchelonObject> GetListWithoutEmpty() =>
        [.. container.Values.SelectMany(static echelons => echelons).Where(static echelon => echelon.DB != null)];

    /// <summary>
    /// Asks the server's records, not the slots, so a character put in by SetAssistCharacterInfo
    /// isn't found through its slot. Teams without a record and those lent by a stage are passed
    /// over.
    /// </summary>
    public bool AnyoneContainsTargetCharacter(long characterServerId)
    {
        foreach (var echelons in container.Values)
            foreach (var echelon in echelons)
                if (echelon.DB?.ContainsCharacter(characterServerId) == true)
                    return true;
        return false;
    }

    /// <summary>The content that the team is for; empty for those without a name.</summary>
    public static string GetEchelonName(EchelonType echelonType) =>
        NameKey(echelonType) is { Length: > 0 } key ? DataManager.Need<LocalizeData>().GetText(key) : "";

    private static string NameKey(EchelonType type) => type switch
    {
        EchelonType.Adventure => "UI_CAMPAIGN_TITLE",
        EchelonType.Raid => "UI_WORK_BUTTON_BOSSRAID",
        EchelonType.ArenaAttack => "UI_WORK_BUTTON_PVP",
        EchelonType.Scenario => "UI_WORK_BUTTON_STORY",
        EchelonType.WeekDungeonChaserA or EchelonType.WeekDungeonChaserB or EchelonType.WeekDungeonChaserC => "UI_WORK_BUTTON_Chaser",
        EchelonType.WeekDungeonBlood or EchelonType.WeekDungeonFindGift => "UI_WORK_BUTTON_WeekDungeon",
        EchelonType.EventContent => "Event_Stage_Title",
        EchelonType.SchoolDungeonA or EchelonType.SchoolDungeonB or EchelonType.SchoolDungeonC => "UI_WORK_BUTTON_SchoolDungeon",
        EchelonType.TimeAttack => "UI_WORK_BUTTON_TIMEATTACK",
        EchelonType.WorldRaid => "UI_POPUP_PAUSE_WORLDRAIDBATTLETYPE",
        EchelonType.Conquest or EchelonType.ConquestManage => "UI_CONQUESTLOBBY_TITLE",
        EchelonType.EliminateRaid01 or EchelonType.EliminateRaid02 or EchelonType.EliminateRaid03 => "UI_WORK_BUTTON_ELIMINATERAID",
        _ => "",
    };
}
