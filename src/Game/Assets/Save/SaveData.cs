/*
 * Loads, checks, caches and writes the small JSON records that live on the device. A repository's
 * Initialize clears its table and calls Load for each type, which reads the file or makes a new
 * record, validates it and applies defaults where that fails. Later callers take the live record
 * with Get, change it and call its Save, which goes back to the repository of its kind. Records
 * are keyed by their class name, in memory and on disk. SaveDataFile fixes the format, and Clone
 * uses it too.
 */
using System.Globalization;
using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Zorv.Assets;

/// <summary>A small record that the server does not hold. One that is found invalid when it is loaded gets its defaults.</summary>
public interface ISaveData
{
    /// <summary>
    /// Some records mend themselves in here. Load does not save after a mend, so the file keeps the
    /// old state until the next Save.
    /// </summary>
    public bool Validate();

    /// <summary>May leave some fields as they are.</summary>
    public void SetDefaultData();

    public void Save();
}

/// <summary>Of one account on this device.</summary>
public abstract class ClientSaveData : ISaveData, ICloneable
{
    /// <summary>
    /// A record that does not override this is accepted as read, so its members may be null after a
    /// load and Load does not call its SetDefaultData.
    /// </summary>
    public virtual bool Validate() => true;

    public virtual void SetDefaultData()
    {
    }

    /// <summary>
    /// The copy goes through JSON, so lists and dictionaries are not shared with the record. It is
    /// not put in the repository, but calling Save on it makes it the current record.
    /// </summary>
    public virtual object Clone() => SaveDataFile.Copy(this);

    public virtual void Save() => ClientSaveDataRepository.Instance.Save(this);
}

/// <summary>Of the device, for all its players.</summary>
public abstract class DeviceSaveData : ISaveData, ICloneable
{
    public virtual bool Validate() => true;

    public virtual void SetDefaultData()
    {
    }

    public virtual object Clone() => SaveDataFile.Copy(this);

    public virtual void Save() => DeviceSaveDataRepository.Instance.Save(this);
}

/// <summary>How records stand in files: every public field and property, nulls and defaults too.</summary>
public static class SaveDataFile
{
    /// <summary>
    /// The invariant culture keeps the text the same whatever the language of the device.
    /// </summary>
    private static readonly JsonSerializerSettings Writing = new()
    {
        ContractResolver = new Members(),
        Culture = CultureInfo.InvariantCulture,
    };

    /// <summary>
    /// A member that the file lacks is zero, whatever the constructor gave; one that is null there keeps the constructor's value.
    /// </summary>
    private static readonly JsonSerializerSettings Reading = new()
    {
        ContractResolver = new Members(),
        Culture = CultureInfo.InvariantCulture,
        NullValueHandling = NullValueHandling.Ignore,
        DefaultValueHandling = DefaultValueHandling.Populate,
        ObjectCreationHandling = ObjectCreationHandling.Replace,
    };

    public static string Write(object record) => JsonConvert.SerializeObject(record, Writing);

    /// <summary>
    /// Empty text gives null and not an exception; Load then starts with a new record. Replace puts
    /// the lists of the file in place of the constructor's, where Json.NET would otherwise add to
    /// them.
    /// </summary>
    public static object? Read(Type type, string text) => JsonConvert.DeserializeObject(text, type, Reading);

    /// <summary>
    /// Uses the runtime type, so a copy made through a base class keeps its real class. A null
    /// member is skipped on reading and comes back with its initial value, such as an empty list.
    /// </summary>
    internal static object Copy(object record) => Read(record.GetType(), Write(record))!;

    /// <summary>Only what can be set: the rest follows from it.</summary>
    private sealed class Members : DefaultContractResolver
    {
        protected override JsonProperty CreateProperty(MemberInfo member, MemberSerialization memberSerialization)
        {
            var property = base.CreateProperty(member, memberSerialization);
            // Computed properties without a setter stay out of the file. The |= keeps the members
            // that JsonIgnore has already ruled out.
            property.Ignored |= !property.Writable;
            return property;
        }
    }
}

/// <summary>The records of one kind: all loaded together, kept in memory, each written when it is saved.</summary>
public abstract class SaveDataRepository<T, U>
    : MonoSingleton<T> where T : SaveDataRepository<T, U>, new() where U : class, ISaveData, ICloneable
{
    /// <summary>By path. Sorted lists save their choice at every opening, and a write waits for the disk.</summary>
    private readonly Dictionary<string, string> written = [];

    /// <summary>
    /// Keyed by class name without namespace, so two records of one repository must not share a
    /// name.
    /// </summary>
    protected Dictionary<string, U> SaveDataTable { get; } = [];

    /// <summary>
    /// Has to run before Get, and again when the paths change, as they do with another account.
    /// </summary>
    public abstract void Initialize();

    public abstract string GetPath(string typeName);

    /// <summary>
    /// Get throws for a record that was not loaded; ask here first where that can happen.
    /// </summary>
    public bool Contains<X>() where X : U => SaveDataTable.ContainsKey(typeof(X).Name);

    /// <summary>The record itself: a caller that changes it saves it.</summary>
    public X Get<X>() where X : U => (X)SaveDataTable[typeof(X).Name];

    public X Clone<X>() where X : U => (X)Get<X>().Clone();

    /// <summary>
    /// Replaces the record in memory, so unsaved changes to the earlier one are lost, and
    /// references to it no longer see the current one.
    /// </summary>
    public void Load<X>() where X : class, U, new()
    {
        var record = Read<X>(GetPath(typeof(X).Name)) ?? new X();
        if (!record.Validate())
        {
            // Works on the record as it was read, so fields that the defaults leave alone keep
            // their values from the file.
            record.SetDefaultData();
            record.Save();
        }
        SaveDataTable[typeof(X).Name] = record;
    }

    private static X? Read<X>(string path) where X : class
    {
        try
        {
            // A missing file is normal and gives no warning.
            return File.Exists(path) ? SaveDataFile.Read(typeof(X), File.ReadAllText(path)) as X : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or JsonException)
        {
            // A file that cannot be read or parsed counts as missing. It stays on disk until the
            // new record is saved, which Load does only when Validate refuses that record.
            Log.Warning($"{path} begins anew: {error.Message}");
            return null;
        }
    }

    public void Save(U record)
    {
        // The runtime type is needed here: U is only the base class and would give all records the
        // same name.
        var name = record.GetType().Name;
        // Comes before the write, so the game goes on with the new state even if the disk refuses
        // it.
        SaveDataTable[name] = record;
        var (path, text) = (GetPath(name), SaveDataFile.Write(record));
        // Equal text is skipped only while the file is still there; a deleted file is written
        // again.
        if (written.GetValueOrDefault(path) == text && File.Exists(path))
            return;
        // The text is remembered only after success, so a failed write is tried again at the next
        // Save.
        if (SafeFile.TryReplace(path, text))
            written[path] = text;
    }
}

public sealed class DeviceSaveDataRepository : SaveDataRepository<DeviceSaveDataRepository, DeviceSaveData>
{
    /// <summary>
    /// The path holds no account, so all players of the device share these files.
    /// </summary>
    public override string GetPath(string typeName) => PathHelper.Combine(GameMain.PersistentDataPath, typeName);

    public override void Initialize()
    {
        SaveDataTable.Clear();
        Load<DeviceOption>();
        Load<AgreementStatusSaveData>();
        Load<LastConnectSaveData>();
        Load<PopupMessageWatchedOnce>();
    }
}

public sealed class ClientSaveDataRepository : SaveDataRepository<ClientSaveDataRepository, ClientSaveData>
{
    /// <summary>
    /// The account id must be known before this is called. Account 42 keeps its ClientOption in
    /// 42ClientOption.save.
    /// </summary>
    public override string GetPath(string typeName) =>
        PathHelper.Combine(GameMain.PersistentDataPath, $"{AssetHost.AccountServerId()}{typeName}.save");

    /// <summary>Not `LobbyCharacterSelectData`: the login loads it once it knows the characters.</summary>
    public override void Initialize()
    {
        // Drops the records of the account before. The remembered texts may stay, because their
        // paths contain the account id.
        SaveDataTable.Clear();
        // A new record class needs its own Load, here or elsewhere, before Get can find it.
        Load<ClientOption>();
        Load<ShowLobbySpineAnimationSaveData>();
        Load<ShowLobbyNoticePopupSaveData>();
        Load<ShowLobbyMessangerIconBirthDaySaveData>();
        Load<ShowLobbyShortExpirationItemSavdData>();
        Load<ShowSkillCutInSaveData>();
        Load<EventContentStageProgressSaveData>();
        Load<CampaignChapterProgressSaveData>();
        Load<NewShiftingCraftItemNotification>();
        Load<QuickCraftSaveData>();
        Load<ProgressCampaign>();
        Load<AutoSkillUse>();
        Load<OpenedCondition>();
        Load<OpenedAcademyLocations>();
        Load<OpenedAcademyZones>();
        Load<OpenedEventContentZones>();
        Load<OpenedEventContentCollection>();
        Load<CommonSaveData>();
        Load<GameSpeedSaveData>();
        Load<CharacterCollectionSortingSaveData>();
        Load<CharacterCollectionFilterSaveData>();
        Load<CharacterEchelonSortingSaveData>();
        Load<CharacterEchelonEventSortingSaveData>();
        Load<EquipmentSortingSaveData>();
        Load<ItemInventorySortingSaveData1>();
        Load<FurnitureSortingSaveData>();
        Load<AcademyMessangerSortingSaveData>();
        Load<CraftSortingSaveData1>();
        Load<ShiftingCraftSortingSaveData1>();
        Load<ShiftingCraftRecipeSortingSaveData1>();
        Load<ShiftingCraftRecipeFavorites>();
        Load<CafeStudentInviteSortingSaveData>();
        Load<EventMeetupSortingSaveData>();
        Load<ClanAssistSettingSortingSaveData>();
        Load<ArenaClientSaveData>();
        Load<EventContentsBoxGachaMultipickCountSaveData>();
        Load<MiniGameRhythmSaveData>();
        Load<RaidStageUnlockSaveData>();
        Load<EliminateRaidSaveData>();
        Load<CafeOption>();
        Load<RaidTrophyFilterSaveData1>();
        Load<WorldRaidSaveData>();
        Load<ShopFilterSaveData>();
        Load<EquipmentBatchGrowthModeSaveData>();
        Load<FriendSortingSaveData>();
        Load<DisplayedEventContentSpoilerPopup>();
        Load<ConquestSaveDataDict>();
        Load<CafeCameraSaveData>();
        Load<FormationCharEditSettingsSaveData>();
        Load<FormationPresetSaveData>();
        Load<RaidDifficultyFilterSaveData>();
        Load<ContentsShortcutPopupSaveData>();
        Load<GuidePopupWatchedOnceSaveData>();
        Load<GuideMissionArchiveSaveData>();
        Load<InfomationGroupCheckSaveData>();
    }
}
