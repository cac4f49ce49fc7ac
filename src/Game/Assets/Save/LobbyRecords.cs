/*
 * Remembers which students stand in the lobby and what the lobby has already shown today.
 * LobbyCharacterSelectData holds parallel lists, which Validate evens out and checks against the
 * owned characters, and SetDefaultData rebuilds from them. The daily records stamp a time and
 * later compare its day with today's. The stamping methods change memory only, so the caller must
 * call Save to keep the mark after a restart.
 */
using Newtonsoft.Json;

namespace Zorv.Assets;

/// <summary>The students in the lobby, and their poses.</summary>
public sealed class LobbyCharacterSelectData : ClientSaveData
{
    public const int MaxSelectCount = 10;

    public List<long>? CharacterIds = [];

    /// <summary>One for each character, as is the pose.</summary>
    public List<bool>? IsMemorials = [];
    public long CurrCharacterId;
    public List<int>? CurrSpineIndexes = [];
    public DateTime RandomLobbySaveTime;

    [JsonIgnore] public bool MultiSelected => CurrSelectCharacterCount > 1;
    [JsonIgnore] public int CurrSelectCharacterCount => CharacterIds?.Count ?? 0;
    /// <summary>
    /// An id that is not in the list gives -1 from IndexOf, which becomes the first place.
    /// </summary>
    [JsonIgnore] public int CurrCharacterIndex => Math.Max(0, CharacterIds?.IndexOf(CurrCharacterId) ?? 0);
    /// <summary>
    /// Wraps round at the end: with 3 characters, index 2 gives (2 + 1) % 3 = 0.
    /// </summary>
    [JsonIgnore] public int NextCharacterIndex => MultiSelected ? (CurrCharacterIndex + 1) % CurrSelectCharacterCount : 0;
    /// <summary>
    /// The count is added first because % keeps a negative sign in C#: from index 0 of 3 it gives
    /// (0 + 3 - 1) % 3 = 2.
    /// </summary>
    [JsonIgnore]
    public int PrevCharacterIndex =>
        MultiSelected ? (CurrCharacterIndex + CurrSelectCharacterCount - 1) % CurrSelectCharacterCount : 0;
    /// <summary>
    /// Needs at least one character, because the index falls back to 0, which an empty list does
    /// not have.
    /// </summary>
    [JsonIgnore] public long NextCharacterId => CharacterIds![NextCharacterIndex];
    [JsonIgnore] public long PrevCharacterId => CharacterIds![PrevCharacterIndex];

    /// <summary>
    /// A place without an entry counts as a memorial, the same value that Validate fills in.
    /// </summary>
    public bool IsMemorial(int idx) => idx < 0 || idx >= (IsMemorials?.Count ?? 0) || IsMemorials![idx];

    public void RecordRandomLobbyTime() => RandomLobbySaveTime = ServerClock.Now;

    public bool HasBeenRandomToday() => TimeService.IsSameDay(RandomLobbySaveTime, ServerClock.Now);

    /// <summary>Lengthens short lists on the way.</summary>
    public override bool Validate()
    {
        // Longer lists cannot be matched to characters and fail, while shorter ones are filled up:
        // 3 ids with one pose get two poses of 0.
        if (CurrCharacterId == 0 || CharacterIds is not { Count: > 0 } ids || IsMemorials == null || CurrSpineIndexes == null
            || IsMemorials.Count > ids.Count || CurrSpineIndexes.Count > ids.Count)
            return false;
        while (IsMemorials.Count < ids.Count)
            IsMemorials.Add(true);
        while (CurrSpineIndexes.Count < ids.Count)
            CurrSpineIndexes.Add(0);
        // A single character that is no longer owned makes the whole selection fail.
        var owned = AssetHost.OwnedCharacterIds().ToHashSet();
        return ids.TrueForAll(owned.Contains);
    }

    public override void SetDefaultData()
    {
        var path = ClientSaveDataRepository.Instance.GetPath(nameof(LobbyCharacterSelectData));
        // The log must be sent before the lists below are replaced, as it holds the rejected
        // record beside its file. Without a file, as on a first start, there is nothing to report.
        if (!Validate() && File.Exists(path) && File.ReadAllText(path) is { Length: > 0 } file)
            new KibanaLogModel
            {
                Type = nameof(LobbyCharacterSelectData),
                Message = JsonConvert.SerializeObject(new { Current = SaveDataFile.Write(this), File = file })
            }.SendLog();
        CharacterIds = [.. AssetHost.OwnedCharacterIds().Take(MaxSelectCount)];
        IsMemorials = [.. CharacterIds.Select(static _ => true)];
        CurrSpineIndexes = [.. CharacterIds.Select(static _ => 0)];
        RandomLobbySaveTime = default;
        // A chosen character survives the reset even when it is not among the first ten;
        // CurrCharacterIndex then gives 0.
        if (CurrCharacterId <= 0)
            CurrCharacterId = CharacterIds.FirstOrDefault();
    }
}

/// <summary>Something that the lobby shows once a day, by the server's clock.</summary>
public abstract class ShowLobbyPopupSaveData : ClientSaveData
{
    public DateTime saveTime;

    public virtual void Set() => saveTime = ServerClock.Now;

    public virtual bool HasBeenToday() => saveTime != default && TimeService.IsSameDay(saveTime, ServerClock.Now);

    public void Remove() => saveTime = default;
}

public sealed class ShowLobbyNoticePopupSaveData : ShowLobbyPopupSaveData;

/// <summary>
/// The class name is both the key in memory and part of the file name, so each popup needs its own
/// class, and a renamed class no longer finds its file.
/// </summary>
public sealed class ShowLobbyShortExpirationItemSavdData : ShowLobbyPopupSaveData;

/// <summary>A birthday is a day of the player's own calendar.</summary>
public sealed class ShowLobbyMessangerIconBirthDaySaveData : ShowLobbyPopupSaveData
{
    /// <summary>
    /// Set and HasBeenToday must be overridden together, so that the stamp and the check use the
    /// same clock.
    /// </summary>
    public override void Set() => saveTime = DateTime.Now;

    public override bool HasBeenToday() => saveTime != default && saveTime.Date == DateTime.Now.Date;
}

/// <summary>When something was last shown, by its name.</summary>
public abstract class ShownTodaySaveData : ClientSaveData
{
    public Dictionary<string, DateTime>? dic = [];

    /// <summary>
    /// A second showing overwrites the time, so there is one entry for each name.
    /// </summary>
    public void Add(string name) => (dic ??= [])[name] = ServerClock.Now;

    public bool HasBeenToday(string name) => dic?.TryGetValue(name, out var shown) == true && TimeService.IsSameDay(shown, ServerClock.Now);
}

public sealed class ShowLobbySpineAnimationSaveData : ShownTodaySaveData;

public sealed class ShowSkillCutInSaveData : ShownTodaySaveData;
