/*
 * Checks how saved records are written, read, validated and filled with defaults. The constructor
 * fixes the account at 7 and the server clock at a minute before four, and Dispose puts the clock
 * back. Records of the client repository lie in files that begin with the account's number, those
 * of the device repository in files without it. Some tests write such a file by hand before
 * loading, while others work on a record in memory alone.
 */
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Assets;

/// <summary>
/// Tests of one xUnit collection do not run side by side. These need that, because they replace
/// static hooks and the clock.
/// </summary>
[Collection(World.Collection)]
public sealed class SaveDataTests : IDisposable
{
    private readonly World world = new();
    /// <summary>
    /// Read before the constructor's body replaces the source, so this is the one to restore.
    /// </summary>
    private readonly Func<DateTime> clock = ServerClock.Source;

    public SaveDataTests()
    {
        AssetHost.AccountServerId = () => 7;
        ServerClock.Source = () => new DateTime(2026, 5, 2, 3, 59, 0);
    }

    public void Dispose()
    {
        ServerClock.Source = clock;
        world.Dispose();
    }

    /// <summary>
    /// Hides System.IO.File inside this class, which is why that one is written out in full.
    /// </summary>
    private static string File(string name) => Path.Combine(Folders.Persistent, name);

    [Fact]
    public void Records_live_in_files_of_their_own_and_follow_the_account()
    {
        var sorting = new EquipmentSortingSaveData { SortingRule = SortingRule.Rarity };
        sorting.Save();
        // Enums are stored as numbers, so Rarity appears as 1. Changing the order of the enum's
        // members would change the meaning of files already saved.
        Assert.Equal("""{"SortingRule":1,"SortingOrder":0,"EquipmentFilter":0}""",
            System.IO.File.ReadAllText(File("7EquipmentSortingSaveData.save")));
        ClientSaveDataRepository.Instance.Load<EquipmentSortingSaveData>();
        Assert.Equal(SortingRule.Rarity, ClientSaveDataRepository.Instance.Get<EquipmentSortingSaveData>().SortingRule);

        AssetHost.AccountServerId = () => 8;
        ClientSaveDataRepository.Instance.Load<EquipmentSortingSaveData>();
        Assert.Equal(SortingRule.UniqueId, ClientSaveDataRepository.Instance.Get<EquipmentSortingSaveData>().SortingRule);
        // Account 8 has no file. It gets the default rule, and loading alone does not create one.
        Assert.False(System.IO.File.Exists(File("8EquipmentSortingSaveData.save")));
    }

    /// <summary>
    /// A null stands for no file at all. The other texts are written before Initialize reads them.
    /// </summary>
    [Theory]
    [InlineData(null, true, "a new device gets its defaults in a file")]
    [InlineData("{\"IsInitialized\":true,\"BGM\":{\"Mute\":0,\"Volume\":0.5}}", false, "what the file lacks is zero")]
    [InlineData("{\"IsInitialized\":false}", true, "an invalid record is reset")]
    [InlineData("{\"IsInit", true, "so is half a file")]
    public void A_record_is_valid_or_has_its_defaults(string? text, bool isReset, string why)
    {
        if (text != null)
            System.IO.File.WriteAllText(File("DeviceOption"), text);
        DeviceSaveDataRepository.Instance.Initialize();
        var option = DeviceSaveDataRepository.Instance.Get<DeviceOption>();
        Assert.True(option.IsInitialized, why);
        // A reset gives 0.72 and 0.85. The valid record is left as it is, and both volumes come
        // out as 0, even for BGM with its Volume of 0.5, because the rest of the record is
        // missing.
        Assert.True((isReset ? 0.72f : 0, isReset ? 0.85f : 0) == (option.BGM.GetVolume(), option.FXS.GetVolume()), why);
        Assert.Equal("", DeviceSaveDataRepository.Instance.Get<PopupMessageWatchedOnce>().currentMessage);
        Assert.False(System.IO.File.Exists(File("LastConnectSaveData")));
    }

    [Fact]
    public void A_null_keeps_what_the_constructor_gave_and_maps_keep_their_names()
    {
        System.IO.File.WriteAllText(File("7MiniGameRhythmSaveData.save"),
            """{"RhythmOption":{"NoteSpeed":40,"NoteScaleOption":1},"alreadyOpen":null,"Unknown":3}""");
        ClientSaveDataRepository.Instance.Load<MiniGameRhythmSaveData>();
        // Fails on null as well as on a filled list, so the null in the file must not have
        // replaced the constructor's empty one. The unknown member does no harm to the load.
        Assert.Empty(ClientSaveDataRepository.Instance.Get<MiniGameRhythmSaveData>().alreadyOpen!);

        var use = new AutoSkillUse();
        use.SetDefaultData();
        use.Save();
        // As the key of a map, an enum value is written by its name and not by its number.
        Assert.Contains("\"Arena\":true", System.IO.File.ReadAllText(File("7AutoSkillUse.save")));
        var copy = ClientSaveDataRepository.Instance.Clone<AutoSkillUse>();
        copy.SetAutoUseSkill(BattleTypes.Arena, false);
        // The change went to the clone, so the record it was made from still says true.
        Assert.True(use.GetAutoUseSkill(BattleTypes.Arena));
    }

    [Fact]
    public void A_game_day_ends_at_four()
    {
        var notice = new ShowLobbyNoticePopupSaveData();
        Assert.False(notice.HasBeenToday());
        notice.Set();
        Assert.True(notice.HasBeenToday());
        // One minute later on the same calendar day, and yet a new game day: four o'clock itself
        // belongs to the new one.
        ServerClock.Source = () => new DateTime(2026, 5, 2, 4, 0, 0);
        Assert.False(notice.HasBeenToday());
    }

    [Fact]
    public void Lobby_characters_are_owned_ones()
    {
        AssetHost.OwnedCharacterIds = () => Enumerable.Range(1, 12).Select(id => (long)id);
        // Three characters but only one flag. Validate fills the list up with true and keeps the
        // flag that was there.
        var lobby = new LobbyCharacterSelectData { CurrCharacterId = 2, CharacterIds = [1, 2, 3], IsMemorials = [false] };
        Assert.True(lobby.Validate());
        Assert.Equal([false, true, true], lobby.IsMemorials!);
        // Character 2 is at index 1, so its neighbours are at 2 and 0.
        Assert.Equal((2, 0), (lobby.NextCharacterIndex, lobby.PrevCharacterIndex));
        lobby.CharacterIds!.Add(99);
        Assert.False(lobby.Validate());
        lobby.SetDefaultData();
        // Twelve are owned, but the default selection takes only ten.
        Assert.Equal(10, lobby.CurrSelectCharacterCount);
    }

    [Fact]
    public void A_repeated_event_begins_with_what_was_seen_in_the_first()
    {
        AssetHost.ParentConquestEvent = id => id == 20 ? 10 : null;
        var conquests = new ConquestSaveDataDict();
        var parent = conquests.GetConquestMainstorySaveDataByEventContentId(10);
        parent.CurrentViewingStepDict![StageDifficulty.Hard] = 4;
        // Event 20 is asked for here for the first time and takes over the step 4 of its parent,
        // event 10. The parent's step has to be set before this call.
        var repeated = conquests.GetConquestMainstorySaveDataByEventContentId(20);
        Assert.Equal(4, repeated.CurrentViewingStepDict![StageDifficulty.Hard]);
        repeated.SortingRule = SortingRule.Name;
        Assert.True(conquests.Validate());
        // An unfitting sorting rule is put right and the record still counts as valid, whereas a
        // difficulty of None makes Validate fail.
        Assert.Equal(SortingRule.ConquestStep, repeated.SortingRule);
        repeated.StageDifficulty = StageDifficulty.None;
        Assert.False(conquests.Validate());
    }

    [Fact]
    public void Empty_slots_of_recent_teams_survive_the_file()
    {
        var recent = new FormationPresetSaveData
        {
            echelonPresetDBs = new()
            {
                [0] = new(FormationPresetSaveData.recentTabIndex,
            0)
                { Label = "Team", StrikerUniqueIds = [1, 2, 0, 0], MulliganUniqueIds = [2] },
                [1] = null
            }
        };
        var copy = (FormationPresetSaveData)recent.Clone();
        // The slot that holds null keeps its key, so the teams do not move up.
        Assert.Equal([0, 1], copy.echelonPresetDBs!.Keys);
        Assert.Null(copy.echelonPresetDBs[1]);
        Assert.Equal((-1, "Team", 2),
            (copy.echelonPresetDBs[0]!.GroupIndex, copy.echelonPresetDBs[0]!.Label, copy.echelonPresetDBs[0]!.StrikerUniqueIds![1]));
        Assert.Equal(0, copy.CheckSamePresetDB(recent.echelonPresetDBs[0]!));
    }
}
