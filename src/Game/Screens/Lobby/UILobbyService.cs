/*
 * Decides which character, pose, room and music the lobby shows, and keeps its once-a-day records.
 * The choosing methods read the saved selection through Record and end in
 * CreateLobbySpineLoadInfo, which builds a memorial lobby when it finds one and the common room
 * otherwise. They only return their result; the selection isn't written back here.
 * PlayTimeLineIfAvailable is different: starting a scene saves it as seen, so CanPlayTimeLine has
 * to be asked before it.
 */
namespace Zorv.Screens;

/// <summary>How the lobby shows one of its characters.</summary>
public sealed class LobbySpineLoadInfo
{
    public long CharacterId { get; set; }

    /// <summary>The student's pose, within the common ones or within the memorial lobbies that the player owns.</summary>
    public int SpineIndex { get; set; }

    /// <summary>
    /// Tells which list SpineIndex counts in: index 1 is the second owned memorial lobby when true,
    /// the second common pose when false.
    /// </summary>
    public bool Memory { get; set; }
    public string ContainerPath { get; set; } = "";
    /// <summary>
    /// Stays null when the BGM table is missing, so readers have to check it.
    /// </summary>
    public BGMExcel? BgmExcel { get; set; }
}

/// <summary>The student in the lobby, her pose, and what it shows once a day.</summary>
public static class UILobbyService
{
    public const string Containers = "UI/UILobbyElement/";

    /// <summary>The common room, with what its windows show at this hour.</summary>
    public static string CommonContainer => Containers + "LobbyCommon" + RoomView.HourOfDay;

    private static LobbyCharacterSelectData Chosen => Record<LobbyCharacterSelectData>();

    private static ClientOption Options => Record<ClientOption>();

    /// <summary>The login has loaded them; a screen that comes without one begins with the usual settings.</summary>
    public static T Record<T>() where T : ClientSaveData, new()
    {
        var records = ClientSaveDataRepository.Instance;
        // Loads only what the repository lacks, so later calls get the record that it already
        // holds.
        if (!records.Contains<T>())
            records.Load<T>();
        return records.Get<T>();
    }

    // Poses.

    private static List<long> OwnedMemories(long characterId) => ZorvAccount.Instance.GetMemoryLobbyListByCharacterId(characterId);

    public static int LobbySpineCount(long characterId) => OwnedMemories(characterId).Count + CommonLobbySpineCount(characterId);

    /// <summary>
    /// The second common pose needs UILobby2 dialog data. With no table the comparison is null ==
    /// true, which is false, so the count is 1 and never 0.
    /// </summary>
    public static int CommonLobbySpineCount(long characterId) =>
        DataManager.Get<CharacterDialogData>()?.HasData(DialogCategory.UILobby2, characterId) == true ? 2 : 1;

    public static bool CanRotateLobbySpine(long characterId) => LobbySpineCount(characterId) > 1;

    /// <summary>Through the poses of her kind, then on to the first one of the other kind.</summary>
    public static (int Index, bool Memory) RotateLobbySpineIndex(long characterId, int current, bool isMemory)
    {
        // There is at least one common pose, so a total of 1 can't be a memory; hence the false.
        if (!CanRotateLobbySpine(characterId))
            return (current, false);
        var memories = OwnedMemories(characterId).Count;
        // The comparison binds before ^, so the kind flips only when memories are owned. With 2
        // common poses and 1 memory the turn goes common 0, common 1, memory 0, common 0; with no
        // memory it goes common 0, common 1, common 0.
        return current + 1 < (isMemory ? memories : CommonLobbySpineCount(characterId)) ? (current + 1, isMemory)
            : (0, isMemory ^ memories > 0);
    }

    // Which student to show.

    public static LobbySpineLoadInfo DefaultLobbySpineLoadInfo()
    {
        // && binds before ||: Always draws each time, while OnceADay also needs the first entry
        // after login and no draw yet today.
        var isRandom = Options.RandomLobby == RandomLobby.Always || Options.RandomLobby == RandomLobby.OnceADay
            && UIManager.IsFirstEnterLobbyAfterLogin && !Chosen.HasBeenRandomToday();
        return isRandom ? RandomLobbySpineLoadInfo() : At(Chosen.CurrCharacterIndex, Chosen.CurrCharacterId);
    }

    /// <summary>Any but the one that stands there now.</summary>
    public static LobbySpineLoadInfo RandomLobbySpineLoadInfo()
    {
        var chosen = Chosen;
        var index = 0;
        if (chosen.MultiSelected)
        {
            // Draws from one place fewer than are selected, then steps over the current one. With
            // 4 selected and place 1 current, a draw of 0, 1 or 2 becomes 0, 2 or 3. The open
            // lobby's generator is preferred to a new one.
            index = (UIManager.Instance.Get<UILobby>()?.MemoryRandom ?? new PseudoRandom()).Next(chosen.CurrSelectCharacterCount - 1);
            if (index >= chosen.CurrCharacterIndex)
                index++;
        }
        return At(index);
    }

    public static LobbySpineLoadInfo PrevLobbySpineLoadInfo() => At(Chosen.PrevCharacterIndex);

    public static LobbySpineLoadInfo NextLobbySpineLoadInfo() => At(Chosen.NextCharacterIndex);

    /// <summary>
    /// A given character id wins over the list. In the two list lookups, a missing list or an index
    /// outside it gives 0 instead of an exception.
    /// </summary>
    private static LobbySpineLoadInfo At(int index, long? characterId = null) =>
        CreateLobbySpineLoadInfo(characterId ?? Chosen.CharacterIds?.ElementAtOrDefault(index) ?? 0,
            Chosen.CurrSpineIndexes?.ElementAtOrDefault(index) ?? 0, Chosen.IsMemorial(index));

    /// <summary>
    /// Starts from the saved pose and saves nothing, so a second call gives the same answer until
    /// the record changes.
    /// </summary>
    public static LobbySpineLoadInfo RotateLobbySpineLoadInfo()
    {
        var (chosen, at) = (Chosen, Chosen.CurrCharacterIndex);
        var (index, memory) = RotateLobbySpineIndex(chosen.CurrCharacterId, chosen.CurrSpineIndexes?.ElementAtOrDefault(at) ?? 0,
            chosen.IsMemorial(at));
        return CreateLobbySpineLoadInfo(chosen.CurrCharacterId, index, memory);
    }

    /// <summary>
    /// A memory that isn't owned or has no row falls back to the common room, with the same index.
    /// </summary>
    public static LobbySpineLoadInfo CreateLobbySpineLoadInfo(long characterId, int index, bool memory) =>
        memory && TryGetMemoryLobbyExcelByIndex(characterId, index, out var row) ? MemoryLobbySpineLoadInfo(row, index)
        : CommonLobbySpineLoadInfo(characterId, index);

    private static bool TryGetMemoryLobbyExcelByIndex(long characterId, int index, out MemoryLobbyExcel row)
    {
        row = default;
        var owned = OwnedMemories(characterId);
        // An index outside the list picks the first owned memory; the count check before it keeps
        // owned[0] from failing on an empty list.
        return owned.Count > 0 && DataManager.Get<MemoryLobbyData>() is MemoryLobbyData lobbies
            && lobbies.TryGet(owned[index >= 0 && index < owned.Count ? index : 0], out row);
    }

    public static LobbySpineLoadInfo MemoryLobbySpineLoadInfo(MemoryLobbyExcel row, int spineIndex) => new()
    {
        CharacterId = row.CharacterId,
        Memory = true,
        ContainerPath = Containers + row.PrefabName,
        BgmExcel = DataManager.Get<BGMData>()?.GetBGMExcel(row.BGMId),
        SpineIndex = spineIndex,
    };

    /// <summary>
    /// The index may come from a longer list of memories, so it is capped at the last common pose:
    /// 3 becomes 1 with two poses and 0 with one.
    /// </summary>
    private static LobbySpineLoadInfo CommonLobbySpineLoadInfo(long characterId, int spineIndex) => new()
    {
        CharacterId = characterId,
        ContainerPath = CommonContainer,
        BgmExcel = DataManager.Get<BGMData>()?.GetBGMExcelByUIName(nameof(UILobby), 0),
        SpineIndex = Math.Min(spineIndex, CommonLobbySpineCount(characterId) - 1),
    };

    // Scenes of memorial lobbies.

    public static bool CanPlayTimeLine(string uniqueName) => Options.MemoryLobbyAni switch
    {
        MemoryLobbyAni.Always => true,
        MemoryLobbyAni.OnceADay => !Record<ShowLobbySpineAnimationSaveData>().HasBeenToday(uniqueName),
        _ => false,
    };

    /// <summary>The name under which it is remembered that a scene was seen.</summary>
    public static string SceneNameOf(UILobbyContainer container) =>
        container.SpineCharacter == null ? container.Name : container.SpineCharacter.SceneObject.Name;

    /// <summary>`canPlay` is asked once by the screen that shows her: the start marks the scene as seen. True when it plays.</summary>
    public static bool PlayTimeLineIfAvailable(UILobbyContainer container, bool canPlay, out TimelineDirector? player, Action? onStart)
    {
        player = null;
        if (container.DialogCategory != DialogCategory.UILobbySpecial)
            return false;
        player = container.GetComponentInChildren<TimelineDirector>(includeInactive: true);
        if (player == null)
            return false;
        // Stopped and rewound before canPlay is looked at, so that a scene which may not play
        // doesn't start by itself. The caller then gets the player although the result is false.
        player.Stop();
        player.PlayOnCreate = false;
        player.Time = 0;
        if (!canPlay)
        {
            if (container.ChatDialog != null)
                container.ChatDialog.ReturnToIdleSpines();
            return false;
        }
        onStart?.Invoke();
        // Has to come before Play and Evaluate, or the first frame would still use the clip's own
        // blending.
        SetFirstSpineTrackMixValue(player, true, 0);
        player.Play();
        player.Evaluate();
        var seen = Record<ShowLobbySpineAnimationSaveData>();
        // CanPlayTimeLine looks into this same record, so OnceADay works only if it is asked with
        // the name that SceneNameOf gives.
        seen.Add(SceneNameOf(container));
        ClientSaveDataRepository.Instance.Save(seen);
        return true;
    }

    /// <summary>The first pose of a scene comes without blending from the one before.</summary>
    public static void SetFirstSpineTrackMixValue(TimelineDirector? player, bool useCustomMix, float mixDuration)
    {
        // Looks only at the first skeleton track, for a clip that starts at 0 or earlier. A clip
        // that starts at 0.5 keeps its blending, and a missing player, timeline, track or clip
        // changes nothing.
        if (player?.Timeline?.Tracks.OfType<SkeletonTimelineTrack>().FirstOrDefault()?.Clips.OfType<SkeletonTimelineClip>()
            .FirstOrDefault(static clip => clip.Start <= 0) is not SkeletonTimelineClip first)
            return;
        first.UseCustomMix = useCustomMix;
        first.MixDuration = mixDuration;
    }

    /// <summary>
    /// Needs an arrival from another scene, and even then a memory whose timeline may play is held
    /// back.
    /// </summary>
    public static bool CanDirectPlayLobbyAnimation(LobbySpineLoadInfo currInfo, bool canPlayTimeLine, bool comeAnotheScene) =>
        comeAnotheScene && !(currInfo.Memory && canPlayTimeLine);

    // Once a day.

    public static ShowLobbyNoticePopupSaveData NoticeRecord => Record<ShowLobbyNoticePopupSaveData>();

    /// <summary>
    /// UINotice takes the opposite of this as the starting state of its toggle.
    /// </summary>
    public static bool CanOpenNotice() => !NoticeRecord.HasBeenToday();

    public static bool CanOpenShortExpirationItem() => !Record<ShowLobbyShortExpirationItemSavdData>().HasBeenToday();
}
