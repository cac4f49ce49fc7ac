/*
 * Checks lookups across many small tables, mostly by asking for a key that has a row and for one
 * that has none. Each test fills in-memory tables, loads the classes it needs in order, runs their
 * preprocessing where there is one, and compares the answers. Several answers depend on a chain of
 * rows, such as from a stage to its ground, its module and its rewards, so the ids in the rows
 * must agree with each other. One test also fills the ground module singleton, which Dispose
 * empties again.
 */
namespace Zorv.Game.Tests.Data;

/// <summary>Questions about rows that the sample world has none of, each asked for one that is there and for one that isn't.</summary>
[Collection("Static game data")]
public sealed class LookupTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose()
    {
        // The repository is a singleton, so modules loaded by one test would otherwise still be
        // there for the next.
        GroundModuleRepository.Instance.Clear();
        tables.Dispose();
    }

    /// <summary>
    /// Rows with a name as their key are stored under this hash, so a test row is found only if its
    /// name is hashed in the same way.
    /// </summary>
    private static uint Hash(string text) => XXHashService.CalculateHash(text);

    /// <summary>Both forms of a question: by a text, and by the hash under which the row stands.</summary>
    [Fact]
    public void What_screens_and_stories_show_is_found_by_its_name()
    {
        tables.WithConstants().With("Toast", new { Id = Hash("Saved"), LifeTime = 3L })
            .With("MessagePopup", new { StringId = Hash("Welcome"), Image = "hello" })
            .With("BGM", new { Id = 1L, Path = new[] { "one" } }, new { Id = 2L, Path = new[] { "two" } })
            .With("BGMUI", new { UIPrefab = Hash("UILobby"), EventContentId = 5L, BGMId = 1L, BGMId2nd = 2L, BGMId3rd = 9L })
            .With("AudioAnimator", new { ControllerNameHash = Hash("Ren"), StateNameHash = 4u, StateName = "Wave" })
            .With("ContentsScenario", new { Id = Hash("Cafe"), LocalizeId = 6u })
            .With("LogicEffectCommonVisual", new { StringID = Hash("Burn"), IconSpriteName = "flame" })
            .With("ScenarioCharacterName", new { CharacterName = Hash("Ren"), Shape = "Signal" })
            .With("ScenarioTransition", new { Name = Hash("Fade"), TransitionOutDuration = 3L });
        var toasts = tables.Load<ToastData>();
        Assert.Equal((3, true, false),
            (toasts.TryGetValue("Saved", out var toast) ? toast.LifeTime : 0, toasts.HasValue("Saved"), toasts.HasValue("Lost")));
        var popups = tables.Load<MessagePopupData>();
        Assert.Equal(("hello", "hello", null),
            (popups.GetData("Welcome")?.Image, popups.GetData(Hash("Welcome"))?.Image, popups.GetData("Bye")));
        var music = tables.Load<BGMData>();
        // The row for the lobby names three tracks, but track 9 has no row in BGM, so the third is
        // null. The event id is part of the key, so asking with event 0 finds nothing even though
        // the screen is known.
        Assert.Equal((1, 2, null, null),
            (music.GetBGMExcelByUIName("UILobby", 5)?.Id, music.GetBGM2ndExcelByUIName("UILobby", 5)?.Id,
                music.GetBGM3rdExcelByUIName("UILobby", 5), music.GetBGMExcelByUIName("UILobby", 0)));
        var sounds = tables.Load<AudioData>();
        // The controller's name leads to a table of its states, and that table is keyed by
        // StateNameHash, here 4.
        Assert.Equal("Wave", sounds.GetAniStateAudioTable("Ren")![4].StateName);
        Assert.Null(sounds.GetAniStateAudioTable("Visor"));
        Assert.True(tables.Load<ContentsScenarioData>().TryGetValue("Cafe", out var story) && story.LocalizeId == 6);
        var skills = tables.Load<SkillData>();
        // The two lookups differ on a miss: the Get form hands back an empty row that the caller
        // must test with IsEmpty, while the Find form gives a nullable one.
        Assert.Equal(("flame", "flame", true),
            (skills.GetLogicEffectVisualExcel("Burn").IconSpriteName, skills.FindLogicEffectCommonVisualExcel("Burn")?.IconSpriteName,
                skills.GetLogicEffectVisualExcel("Frost").IsEmpty));
        var stories = tables.Load<ScenarioData>();
        // A character without a row has the shape None, so callers need no check of their own.
        Assert.Equal((ScenarioCharacterShapes.Signal, ScenarioCharacterShapes.None),
            (stories.GetScenarioCharacterShape("Ren"), stories.GetScenarioCharacterShape("Visor")));
        Assert.True(stories.TryGetTransition(Hash("Fade"), out var fade) && fade.TransitionOutDuration == 3
            && !stories.TryGetTransition(1, out _));
    }

    [Fact]
    public void An_event_leads_to_its_prologue_its_side_event_and_its_buffs()
    {
        // A season counts as a side event exactly when it names a main event, so SubEvent follows
        // from that id.
        static object Season(long id, long main, string type = "Stage") =>
            new { EventContentId = id, EventContentType = type, MainEventId = main, SubEvent = main != 0 };
        static object Story(long group, bool again, string condition, long amount) =>
            new
            {
                Id = group,
                EventContentId = 1L,
                Order = group,
                ScenarioGroupId = new[] { group },
                IsRecollection = again,
                ScenarioConditionType = condition,
                ConditionAmount = amount
            };
        tables.WithConstants().With("EventContentSeason", Season(1, 0), Season(2, 1), Season(3, 1))
            .With("EventContentScenario", Story(10, true, "DayAfter", 0), Story(20, false, "DayAfter", 2), Story(30, false, "DayAfter", 0),
                Story(40, false, "DayAfter", 0))
            .With("EventContentStage", new { Id = 7L, EventContentId = 1L, BuffContentId = 4L })
            .With("EventContentBuffGroup",
                new { EventContentId = 1L, BuffContentId = 4L, BuffGroupId = 6L, BuffGroupNameLocalizeCodeId = "Storm" })
            .With("EventContentSpineDialogOffset",
                new { EventContentId = 1L, EventContentType = "Shop", CharacterId = 8L, SpineOffsetX = 2f });
        // Constants and shop are loaded before the events, and the preprocessing runs before the
        // first question. Keep that order when adding checks.
        tables.Load<ConstData>();
        tables.Load<ShopData>();
        var events = tables.Load<EventContentData>();
        events.DataPreprocessing();
        // Events 2 and 3 both name event 1 as their main event, and the first of them is given.
        // Event 2 is nobody's main event, so it has no side event.
        Assert.Equal((2, null), (events.GetSubEventSeasonInfo(1)?.EventContentId, events.GetSubEventSeasonInfo(2)));
        Assert.Equal([30, 40], events.TryGetPrologueScenarioExcels(1)!.Select(row => row.Id));
        // The single form gives the first of the list above, story 30, and fails for an event
        // without stories.
        Assert.True(events.TryGetPrologueScenarioInfo(1, out var prologue) && prologue.ScenarioGroupId[0] == 30
            && !events.TryGetPrologueScenarioInfo(2, out _));
        // The buff is reached through the stage: stage 7 has buff content 4, and within that
        // content group 6 is "Storm". Stage 9 has no row, so the chain breaks at its first step.
        Assert.True(events.TryGetBuffGroupData(1, 7, 6, out var buffs) && buffs.BuffGroupNameLocalizeCodeId == "Storm"
            && !events.TryGetBuffGroupData(1, 9, 6, out _));
        Assert.True(events.TryGetSpineDialogOffsetExcel(1, EventContentType.Shop, 8, out var offset) && offset.SpineOffsetX == 2);
    }

    [Theory]
    [InlineData("MassErosion", 70, 90)]
    [InlineData("IndividualErosion", 80, 180)]
    public void An_erosion_puts_its_kind_of_unit_on_a_tile(string kind, long unit, float turned)
    {
        // The type of erosion 1 decides which pair of columns is read from the row of tile prefab
        // 6: MassErosion gives unit 70 turned by 90, IndividualErosion gives unit 80 turned by
        // 180.
        tables.With("ConquestErosion", new { Id = 1L, EventContentId = 5L, StepIndex = 3L, ErosionType = kind })
            .With("ConquestUnit", new { Id = 70L }, new { Id = 80L })
            .With("ConquestErosionUnit",
                new
                {
                    TilePrefabId = 6L,
                    MassErosionUnitId = 70L,
                    MassErosionUnitRotationY = 90f,
                    IndividualErosionUnitId = 80L,
                    IndividualErosionUnitRotationY = 180f
                });
        var conquest = tables.Load<ConquestData>();
        Assert.True(conquest.TryGetConquestUnitExcelByErosionId(6, 1, out var row)
            && conquest.TryGetErosionUnitRotation(6, 1, out var rotation) && (row.Id, rotation) == (unit, turned));
        // Both ends have to exist: prefab 7 has no unit row, and erosion 2 has no erosion row.
        Assert.False(conquest.TryGetConquestUnitExcelByErosionId(7, 1, out _) || conquest.TryGetErosionUnitRotation(6, 2, out _));
        // The same erosion row is asked for as both kinds, and only the lookup for its own kind
        // may find it.
        Assert.Equal((kind == "MassErosion", kind != "MassErosion"),
            (conquest.TryGetMassErosionExcelByEventContentId(5, out _), conquest.TryGetIndividualErosionExcel(5, 3, out _)));
    }

    [Fact]
    public void A_preset_raises_its_characters_for_every_group_of_its_type()
    {
        SharedConfiguration.Holder.Load(false);
        // Each group made here has the type "Trial", so a character set up for that type belongs
        // to all of them.
        static object Group(long id, int level, int grade) => new
        {
            PresetCharacterGroupId = id,
            GetPresetType = "Trial",
            Level = level,
            StarGrade = grade,
            FavorRank = 1,
            ExSkillLevel = 1,
            PassiveSkillLevel = 1,
            ExtraPassiveSkillLevel = 1,
            CommonSkillLevel = 1,
            LeaderSkillLevel = 1,
        };
        // Character 1 has a default grade of 3, which is what a group with a grade of -1 leaves in
        // place.
        tables.WithConstants().With("Character", new { Id = 1L, DefaultStarGrade = 3, MaxStarGrade = 5, ProductionStep = "Release" })
            .With("PresetCharacterGroup", Group(10, 30, -1), Group(20, 50, 5))
            .With("PresetCharacterGroupSetting", new { CharacterId = 1L, PresetType = new[] { "Trial", "" } },
                new { CharacterId = 9L, PresetType = new[] { "Trial" } });
        tables.Load<CharacterData>();
        var presets = tables.Load<PresetParcelData>();
        presets.DataPreprocessing();
        // Character 1 is built once for each group: at level 30 with its own grade 3, and at level
        // 50 with the group's grade 5. Character 9 can't be built without its row and is left out.
        Assert.Equal([(1, 30, 3), (1, 50, 5)], presets.GetAllPresetCharacters()
            .Select(character => (character.UniqueId, character.Level, character.StarGrade)));
        Assert.True(presets.TryGetPresetCharacterByPresetGroupId(20, out var raised) && raised.Single().Level == 50
            && !presets.TryGetPresetCharacterByPresetGroupId(30, out _));
        // The ids come from the settings alone, so 9 is listed here although no character was
        // built for it. Callers can't take each id for a finished character.
        Assert.True(presets.TryGetPresetCharacterIdsByPresetGroupId(10, out var ids) && ids is [1, 9]);
    }

    [Fact]
    public void Hidden_gifts_are_told_by_the_modules_of_their_stage()
    {
        // The modules are stored under the hash of the stage file name. The first entry has no
        // type and must not get in the way; the second names its class in $type, so it is read as
        // a gift module. Dungeon 7 leads to ground 4, that to "Street_1", and the module's
        // UniqueId "Box" to the rewards.
        tables.WithText("GroundModuleData",
            $$"""{"{{Hash("Street_1")}}":[{"Module":1},{"$type":"Zorv.Data.FindGiftModuleData, ZorvShared","UniqueId":"Box","MaxCount":2}]}""")
            .With("Ground", new { Id = 4L, StageFileName = new[] { "Street_1" } })
            .With("WeekDungeon", new
            {
                StageId = 7L,
                WeekDungeonType = "FindGift",
                GroundId = 4L,
                StageEnterCostType = new[] { "Currency" },
                StageEnterCostId = new[] { 1L },
                StageEnterCostAmount = new[] { 1 }
            })
            .With("GroundModuleReward", Gift(1, true, "near"), Gift(2, false, "far"));
        tables.Load<GroundData>();
        var dungeons = tables.Load<WeekDungeonData>();
        // The repository reads the module text set up above, so it has to be filled before the
        // rewards are asked for.
        GroundModuleRepository.Instance.Load("");
        // The flag narrows the rewards to those meant for display: false gives gifts 1 and 2, true
        // leaves only gift 1.
        Assert.Equal([1, 2], dungeons.FindGroundModuleRewards(7, false)!["Box"].Select(parcel => parcel.Key.Id));
        Assert.Equal([1], dungeons.FindGroundModuleRewards(7, true)!["Box"].Select(parcel => parcel.Key.Id));
        // A module built from a command takes its count from the number of spawn points, so two of
        // them give a MaxCount of 2.
        var module = new FindGiftModuleData(new() { UniqueName = "Box", SpawnPointCommandIdList = ["a", "b"] });
        Assert.Equal(("Box", 2), (module.UniqueId, module.MaxCount));
        // The amount is part of the match. Gift 2 is handed out three at a time, so 3 finds its
        // path and 4 gives an empty string.
        Assert.Equal(("far", ""),
            (dungeons.GetFindGiftEffectPath(7, new(ParcelType.Item, 2), 3), dungeons.GetFindGiftEffectPath(7, new(ParcelType.Item, 2), 4)));

        static object Gift(long id, bool shown, string path) => new
        {
            GroupId = Hash("Box"),
            RewardParcelType = "Item",
            RewardParcelId = id,
            RewardParcelAmount = 3L,
            IsDisplayed = shown,
            DropItemModelPrefabPath = path,
        };
    }

    [Fact]
    public void Sections_maps_and_tags_hold_within_their_bounds()
    {
        // The two sections share level 30 on purpose, to show which of them owns the bound.
        tables.WithConstants().With("ArenaLevelSection", new { ArenaSeasonId = 1L, StartLevel = 1L, LastLevel = 30L },
            new { ArenaSeasonId = 1L, StartLevel = 30L, LastLevel = 60L })
            .With("ArenaMap", new { UniqueId = 1L, TerrainType = 2L, GroundGroupId = 3L, StartRank = 1L, EndRank = 10L },
                new { UniqueId = 2L, TerrainType = 2L, GroundGroupId = 3L, StartRank = 11L, EndRank = 20L })
            .With("Item", new { Id = 1L, Tags = new[] { "Gamer" }, ImmediateUse = true });
        var arena = tables.Load<ArenaData>();
        // A miss becomes 0, which is no start level in the rows, so hits and misses can be
        // compared in one line.
        long Section(long level) => arena.TryFindArenaLevelSection(1, level, out var row) ? row.StartLevel : 0;
        long Map(long rank) => arena.TryGetArenaMapExcel(2, 3, rank, out var row) ? row.UniqueId : 0;
        // The last level is not part of its section: 29 is in the first, 30 already opens the
        // second, and 60 belongs to none.
        Assert.Equal((1, 30, 0), (Section(29), Section(30), Section(60)));
        // Map ranks include their last value, unlike the sections: 10 is still on map 1 and 20 on
        // map 2, while 21 is past the end.
        Assert.Equal((1, 2, 2, 0), (Map(10), Map(11), Map(20), Map(21)));
        var items = tables.Load<ItemData>();
        // Item 2 has no row, and both questions answer false for it instead of throwing.
        Assert.Equal((true, false, true, false),
            (items.IsImmediateUse(1), items.IsImmediateUse(2), items.HasTag(1, Tag.Gamer), items.HasTag(2, Tag.Gamer)));
    }
}
