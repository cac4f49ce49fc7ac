/*
 * Checks where shortcuts, victory news and task ways lead in the sample world, and that stages
 * played once list nothing for a second visit. Two tests work on an account prepared by
 * SampleAccount.Fill, the other two walk through the loaded tables. The dungeon test runs two
 * openers in a row against the same Manager and leaves the waiting and comparing to Sees. The
 * table tests pass the way, or the stage with its parcel, as failure message, so a broken row is
 * found by its text.
 */
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>Shortcuts into the sample world.</summary>
[Collection(World.Collection)]
public sealed class ShortcutTests(SampleWorld sample) : SampleScreenTest(sample)
{
    /// <summary>
    /// Sees looks the same ids up again through DungeonStage.Find, so a stage must exist under each
    /// of them.
    /// </summary>
    private const long SecondOfSchoolB = 35102, FirstOfSchoolC = 35201;

    [Fact]
    public void A_shortcut_opens_its_dungeon_or_steers_the_open_one()
    {
        SampleAccount.Fill();
        // The parcel and the count 12 travel through the opener into the static
        // TooltipTargetParcel, where they are read back below.
        new SchoolDungeonStageUIOpener(SecondOfSchoolB, new ParcelKeyPair(ParcelType.Item, 7), 12).OpenUI();
        Sees(SecondOfSchoolB, SchoolDungeonType.SchoolB);
        Assert.Equal((new ParcelKeyPair(ParcelType.Item, 7), 12), (TooltipTargetParcel.Parcel, TooltipTargetParcel.TargetCount));
        var dungeon = Manager.Get<UISchoolDungeonStageSelect>();
        // Closing the popup alone leaves the stage list open, so the second opener meets a dungeon
        // that it has to steer from SchoolB to SchoolC instead of opening another.
        Manager.Close<UIWeekDungeonEnterPopup>();

        new SchoolDungeonStageUIOpener(FirstOfSchoolC, ParcelKeyPair.Empty, 0).OpenUI();
        Sees(FirstOfSchoolC, SchoolDungeonType.SchoolC);
        // The target is static and would outlive the first shortcut: an empty parcel has to
        // replace item 7.
        Assert.Equal(ParcelType.None, TooltipTargetParcel.Parcel.Type);
        Assert.Same(dungeon, Manager.Get<UISchoolDungeonStageSelect>());
    }

    /// <summary>The map 2-3 opens the archive at once, but dungeons only from level 10 on: the way there ended on an empty screen.</summary>
    [Theory]
    [InlineData(9, OpenConditionContent.EventPermanent)]
    [InlineData(10, OpenConditionContent.WeekDungeon)]
    public void A_victory_leads_nowhere_that_still_waits_for_a_level(int level, OpenConditionContent told)
    {
        const long Map = 1012103;
        SampleAccount.Fill();
        var account = ZorvAccount.Instance;
        account.AccountInfo.SyncAccountInfo(null, new AccountDB { ServerId = 7, Level = level });
        account.CampaignInfo.SyncHistory(new() { StageUniqueId = Map, ClearTurnRecord = 1, FirstClearRewardReceive = new(2024, 1, 1) }, true);
        // Conditions are worked out from the level and the history, so both have to be synced
        // before this. At level 9 the news is EventPermanent, at level 10 it is WeekDungeon.
        account.OpenCondition.Refresh();
        Assert.Equal(told, OpenConditionListObject.NewsOf(Map));
    }

    [Fact]
    public void Every_task_names_places_that_there_are()
    {
        string[] ways = [.. DataManager.GetTable<MissionExcelTable>().Rows().SelectMany(static row => row.GetShortcutUIArray())
            .Concat(DataManager.GetTable<GuideMissionExcelTable>().Rows().SelectMany(static row => row.GetShortcutUIArray()))
            .Concat(DataManager.GetTable<EventContentMissionExcelTable>().Rows().SelectMany(static row => row.GetShortcutUIArray())).Distinct()];
        Assert.All(ways, static way =>
        {
            // The screen's name is the part before the first '|': "A|B" asks for "A", and a way
            // without a bar is taken whole.
            Assert.True(UIManager.IsBuilt(way.Split('|')[0]), way);
            var opener = UIPopup_Tooltip.ReadWay(way);
            Assert.True(opener != null, way);
            // A campaign way must name a known stage, whatever its id. For the other openers an id
            // above 0 must be that of an event with a season, and 0 passes without a look.
            if (opener is CampaignStageUIOpener)
                Assert.True(DataManager.Need<CampaignData>().GetStageInfo(opener.UniqueId) != null, way);
            else if (opener!.UniqueId > 0)
                Assert.True(DataManager.Need<EventContentData>().SeasonInfos.Any(season => season.EventContentId == opener.UniqueId), way);
        });
    }

    /// <summary>Lists of sources leave out what only a first victory gives, once it was won.</summary>
    [Fact]
    public void A_stage_that_is_played_once_has_nothing_for_a_second_visit()
    {
        var (campaign, events) = (DataManager.Need<CampaignData>(), DataManager.Need<EventContentData>());
        CampaignStageInfo[] once =
        [
            .. DataManager.GetTable<CampaignStageExcelTable>().Rows().Select(row => campaign.GetStageInfo(row.Id))
                .Concat(DataManager.GetTable<EventContentStageExcelTable>().Rows()
                    .Select(row => events.TryGetStageInfo(row.Id, out var stage) ? stage : null))
                .OfType<CampaignStageInfo>().Where(static stage => !StageService.IsReplayable(stage)),
        ];
        // Assert.All passes on an empty list, so without this line the test would hold even if no
        // stage were found.
        Assert.NotEmpty(once);
        Assert.All(once, static stage => Assert.All(stage.StageReward ?? [], reward =>
            Assert.True(reward.Tag == RewardTag.FirstClear, $"{stage.UniqueId}: {reward.Parcel}")));
    }

    private void Sees(long stageId, SchoolDungeonType school)
    {
        // The popup can be open while input is still held back, so both are awaited before
        // anything is compared.
        Assert.True(World.Until(() => Manager.IsOpened<UIWeekDungeonEnterPopup>() && UIManager.CanInputLayer.CanInput, 20),
            string.Join('\n', World.Lines));
        Assert.Equal(school, Manager.Get<UISchoolDungeonStageSelect>()!.DungeonType);
        Assert.Equal(DungeonStage.Find(false, stageId)!.Name, Manager.Get<UIWeekDungeonEnterPopup>()!.stageName.Text);
    }
}
