/*
 * Remembers which stages, openings, popups, terms and messages a player has already met, mostly as
 * lists of ids. A caller asks Contains or reads the list, shows its screen and then adds the id.
 * Most Add methods change memory only and need a Save after them, while AddOpened and
 * LastConnectSaveData.Update can write by themselves. Lists may be null after reading an
 * incomplete file, so many methods create them on adding and take null as not seen.
 */
namespace Zorv.Assets;

// What the player has been shown already. The server knows the real progress; these only keep screens from repeating themselves.

public sealed class EventContentStageProgressSaveData : ClientSaveData
{
    public Dictionary<long, List<long>>? ClearedEventContentStageIds = [];

    /// <summary>
    /// By event, then stage. Not saved here, so a caller can add several stages and write once.
    /// </summary>
    public void Add(long eventContentId, long eventStageId) => (ClearedEventContentStageIds ??= []).AddOnce(eventContentId, eventStageId);

    public bool Contains(long eventContentId, long eventStageId) =>
        ClearedEventContentStageIds?.GetValueOrDefault(eventContentId)?.Contains(eventStageId) == true;
}

public sealed class OpenedEventContentCollection : ClientSaveData
{
    public Dictionary<long, List<long>>? OpenedEventContentCollectionIdDict = [];

    public void Add(long eventContentId, long collectionId) =>
        (OpenedEventContentCollectionIdDict ??= []).AddOnce(eventContentId, collectionId);

    public bool Contains(long eventContentId, long collectionId) =>
        OpenedEventContentCollectionIdDict?.GetValueOrDefault(eventContentId)?.Contains(collectionId) == true;
}

internal static class ShownLists
{
    public static void AddOnce(this List<long> shown, long id)
    {
        if (!shown.Contains(id))
            shown.Add(id);
    }

    /// <summary>
    /// Makes the list at the first id of a key: adding 7 under 5 to an empty dictionary gives 5
    /// with [7], and adding it again changes nothing.
    /// </summary>
    public static void AddOnce(this Dictionary<long, List<long>> shown, long key, long id)
    {
        if (!shown.TryGetValue(key, out var list))
            shown[key] = list = [];
        list.AddOnce(id);
    }
}

public sealed class CampaignChapterProgressSaveData : ClientSaveData
{
    public List<long>? NormalChapterIds = [];
    public List<long>? HardChapterIds = [];
    public List<long>? PerfectClearNormalChapterIds = [];
    public List<long>? PerfectClearHardChapterIds = [];

    /// <summary>
    /// A single missing list resets all four.
    /// </summary>
    public override bool Validate() =>
        NormalChapterIds != null && HardChapterIds != null && PerfectClearNormalChapterIds != null && PerfectClearHardChapterIds != null;

    public override void SetDefaultData()
    {
        NormalChapterIds = [];
        HardChapterIds = [];
        PerfectClearNormalChapterIds = [];
        PerfectClearHardChapterIds = [];
    }

    public void Add(long chapterId, StageDifficulty stageDifficulty) => ListOf(stageDifficulty, false)?.AddOnce(chapterId);

    public void AddPerfectClear(long chapterId, StageDifficulty stageDifficulty) => ListOf(stageDifficulty, true)?.AddOnce(chapterId);

    public bool Contains(long chapterId, StageDifficulty stageDifficulty, bool isPerfectClear) =>
        ListOf(stageDifficulty, isPerfectClear)?.Contains(chapterId) == true;

    /// <summary>
    /// Every difficulty other than Hard shares the Normal lists, for adding as well as for asking.
    /// </summary>
    private List<long>? ListOf(StageDifficulty difficulty, bool isPerfect) => (difficulty == StageDifficulty.Hard, isPerfect) switch
    {
        (true, true) => PerfectClearHardChapterIds,
        (true, false) => HardChapterIds,
        (false, true) => PerfectClearNormalChapterIds,
        _ => NormalChapterIds,
    };
}

/// <summary>Openings that were played. Each is saved at once.</summary>
public abstract class OpenedSaveData<T> : ClientSaveData
{
    public List<T>? Opened = [];

    public override void SetDefaultData() => Opened = [];

    public void AddOpened(T key)
    {
        (Opened ??= []).Add(key);
        // Saves with every call, and a key that is added twice is stored twice. Ask Contains first
        // to avoid both.
        Save();
    }

    public bool Contains(T key) => Opened?.Contains(key) == true;
}

public sealed class OpenedCondition : OpenedSaveData<string>;

public sealed class OpenedAcademyZones : OpenedSaveData<long>;

public sealed class OpenedEventContentZones : OpenedSaveData<long>;

public sealed class OpenedAcademyLocations : OpenedSaveData<long>;

public sealed class DisplayedEventContentSpoilerPopup : ClientSaveData
{
    public List<long>? DisplayedEventContentSpoilerPopupIdList = [];

    public void Add(long eventContentId) => (DisplayedEventContentSpoilerPopupIdList ??= []).AddOnce(eventContentId);

    public bool Contains(long eventContentId) => DisplayedEventContentSpoilerPopupIdList?.Contains(eventContentId) == true;
}

public sealed class ContentsShortcutPopupSaveData : ClientSaveData
{
    public List<long>? ContentsShortcutPopupIdList = [];

    public void Add(long eventContentId) => (ContentsShortcutPopupIdList ??= []).AddOnce(eventContentId);

    public bool Contains(long eventContentId) => ContentsShortcutPopupIdList?.Contains(eventContentId) == true;
}

public sealed class GuidePopupWatchedOnceSaveData : ClientSaveData
{
    /// <summary>
    /// Has no Add of its own: callers change the list directly, allow for null and call Save.
    /// </summary>
    public List<long>? GuidePopupIdList = [];

    public override void SetDefaultData() => GuidePopupIdList = [];
}

public sealed class InfomationGroupCheckSaveData : ClientSaveData
{
    public List<long>? GroupIds = [];

    /// <summary>
    /// A file without the list is refused here, so after loading GroupIds is not null.
    /// </summary>
    public override bool Validate() => GroupIds != null;

    public override void SetDefaultData() => GroupIds = [];
}

public sealed class NewShiftingCraftItemNotification : ClientSaveData
{
    public int NotificationId;
}

// Of the device.

/// <summary>Publisher accounts that accepted the terms here.</summary>
public sealed class AgreementStatusSaveData : DeviceSaveData
{
    public List<string>? UidList = [];

    public override void SetDefaultData() => UidList = [];

    /// <summary>
    /// Accepting twice leaves one entry. Like RemoveUid and Clear, this changes memory only, so
    /// Save must follow.
    /// </summary>
    public void AddUid(string uid)
    {
        if (!Contains(uid))
            (UidList ??= []).Add(uid);
    }

    public void RemoveUid(string uid) => UidList?.Remove(uid);

    public bool Contains(string uid) => UidList?.Contains(uid) == true;

    public void Clear() => UidList?.Clear();
}

public sealed class LastConnectSaveData : DeviceSaveData
{
    public string? UserId;
    public string? KibanaURL;
    public string? ServerName;

    /// <summary>
    /// Saves by itself, unlike most other records, and leaves KibanaURL as it is. Load does not
    /// come here, as the base Validate accepts the record; until something fills them, the names of
    /// a new record are null.
    /// </summary>
    public override void SetDefaultData()
    {
        UserId = "";
        ServerName = "";
        Save();
    }

    /// <summary>After a login. An unknown server is not stored.</summary>
    public void Update()
    {
        // Needs the account id, so the login must be done. Both names change in memory before the
        // group is looked up; without a group only the file stays as it was.
        UserId = $"{AssetHost.AccountServerId()}";
        ServerName = GameConfig.Instance.FindLastServer();
        if (AssetHost.ConnectionGroup() is not ServerInfoConnectionGroupData group)
            return;
        KibanaURL = group.KibanaLogUrl;
        Save();
    }
}

public sealed class PopupMessageWatchedOnce : DeviceSaveData
{
    public string? currentMessage;

    /// <summary>
    /// Null marks a new record, so Load gives it the default and writes the file.
    /// </summary>
    public override bool Validate() => currentMessage != null;

    public override void SetDefaultData() => currentMessage = "";

    /// <summary>
    /// Only the latest message is kept, so an earlier one counts as unwatched once it is replaced.
    /// The caller saves.
    /// </summary>
    public void SetCurrentMessage(string message) => currentMessage = message;

    /// <summary>
    /// Compares the text exactly, case included, so a message that was edited by one character is
    /// shown as new.
    /// </summary>
    public bool HasWatched(string? message) => string.Equals(currentMessage, message, StringComparison.Ordinal);
}
