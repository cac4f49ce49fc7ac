/*
 * Opens the archive of events from home, with the stages won, and taps the first guide mission
 * book. Whether the missions of season 2 have been taken decides between the scenario screen and a
 * notice.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>What stays in the archive of events.</summary>
[Collection(World.Collection)]
public sealed class ArchiveRoadTests : PlayerAtHome
{
    /// <summary>The first steps, and the book that follows them.</summary>
    private const long FirstSteps = 2;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_next_book_opens_for_those_who_have_finished_the_one_before(bool isFinished)
    {
        GoHome(call =>
        {
            WinAll(call);
            foreach (var row in DataManager.GetTable<GuideMissionExcelTable>().Rows())
                if (isFinished && row.SeasonId == FirstSteps)
                    call.Change(Books.Missions).Taken[row.Id] = call.Now;
        });
        HearNews();
        Open<UIEventArchive>();
        The<UIEventArchive>().GetComponentsInChildren<ZorvToggle>().Last().Value = true;
        world.Frames(60);
        var book = The<UIEventArchive>().GetComponentsInChildren<ArchivedGuideMissionWidget>().First();
        book.Tap("enterButton");
        Await(() => isFinished ? Stands<UIGuideMission_Scenario>() : Stands<UIPopup_EventArchiveNotice>());
    }
}
