/*
 * Walks through the screens where stories are chosen and replayed: the shelf with its pages and
 * locks, the chapters of the main story, and the skip button and log of the story screen. The
 * constructor gives each test a filled account at level 1, and the tests add what history they
 * need. Many checks come after a movement was cut short or a touch was refused, and then ask
 * whether input is open and the right page or chapter stands.
 */
using Zorv.ContentBuilder;

namespace Zorv.Game.Tests;

/// <summary>The shelf of stories: its pages, what is locked on it, and a player that leaves in the middle of a turn.</summary>
[Collection(Engine.Testing.World.Collection)]
public sealed class StoryShelfTests : SampleScreenTest
{
    public StoryShelfTests(SampleWorld sample)
        : base(sample)
    {
        SampleAccount.Fill();
        // Set after Fill, to stay below the level 5 that the locked volume asks for.
        ZorvAccount.Instance.AccountInfo.Level = 1;
    }

    /// <summary>
    /// Reads the titles of the volume set that matches the shelf's type. Units with VolumeId 0 are
    /// empty places and are left out, so the length tells how many stories the page holds.
    /// </summary>
    private static string[] TitlesOf(UIScenarioMode_Volume shelf) =>
        [.. shelf.typeVolumes.Find(set => set.Type == shelf.Type)!.units.Where(static unit => unit.VolumeId != 0)
            .Select(static unit => unit.title.Text)];

    [Fact]
    public void A_page_turn_that_is_cut_off_leaves_nothing_behind()
    {
        var shelf = Open<UIScenarioMode_Volume>(static screen => screen.Type = ScenarioModeTypes.Sub);
        var first = TitlesOf(shelf);
        // Pages count from 0: MaxPage 1 means two pages, the first with three stories and the
        // second with one.
        Assert.Equal((3, 1), (first.Length, shelf.MaxPage));
        shelf.OnClickNext();
        // Neither a second touch nor the back key disturbs it.
        shelf.OnClickNext();
        shelf.OnBack();
        World.Frames(60);
        // Had the second touch or the back key counted, the shelf would have closed or stood
        // elsewhere.
        Assert.Equal(1, shelf.CurrentPage);
        Assert.DoesNotContain(Assert.Single(TitlesOf(shelf)), first);
        shelf.OnClickPrev();
        // Four frames are too few for the turn to end, so the shelf closes in the middle of it.
        World.Frames(4);
        Manager.Close(shelf);
        World.Frames(5);
        shelf = Open<UIScenarioMode_Volume>(static screen => screen.Type = ScenarioModeTypes.Sub);
        World.Frames(30);
        // The turn holds input back while it runs. If closing didn't give it free, the whole game
        // would stay deaf.
        Assert.True(UIManager.CanInputLayer.CanInput);
        Assert.Equal(0, shelf.CurrentPage);
        Assert.Equal(first, TitlesOf(shelf));
        // Button and collider are switched off during a turn too, and have to be usable when the
        // shelf opens again.
        Assert.True(shelf.nextButton.SceneObject.ActiveInHierarchy
            && shelf.typeVolumes[0].units[0].GetComponent<ZorvButton>()!.isColliderEnabled);
    }

    [Fact]
    public void What_is_locked_says_why()
    {
        var shelf = Open<UIScenarioMode_Volume>(static screen => screen.Type = ScenarioModeTypes.Sub);
        var tea = shelf.typeVolumes[0].units.Find(static unit => unit.VolumeId == 2);
        // The volume may lie on the second page. The units are filled anew by a turn, so it is
        // searched for again afterwards.
        if (tea == null)
        {
            shelf.OnClickNext();
            World.Frames(60);
            tea = shelf.typeVolumes[0].units.Find(static unit => unit.VolumeId == 2)!;
        }
        Assert.Equal((true, "선생님 레벨 5"),
            (tea.lockObject.ActiveInHierarchy,
                tea.conditions.Find(static condition => condition.SceneObject.ActiveInHierarchy)!.text.Text));
        // A touch on a locked volume is allowed, but must not lead to its chapters.
        tea.OnClick();
        World.Frames(5);
        Assert.False(Manager.IsOpened<UIScenarioMode_Chapter>());

        var main = Open<UIScenarioMode_MainVolume>();
        main.OnSelectMainVolume(2);
        Assert.Contains("메인 1권 2장 3화 보기", main.chapterList.openConditionCover.GetComponentsInChildren<UIScenarioMode_MainCondition>()
            .Select(static condition => condition.text.Text));
        // Not written yet.
        main.OnSelectMainVolume(3);
        Assert.Contains("쓰이는 중", main.chapterList.openConditionCover.GetComponentInChildren<UIScenarioMode_MainCondition>()!.text.Text);
        // The list is closed while the jump to the last story may still be under way, and input
        // has to be open afterwards.
        main.OnClickOpenLast();
        World.Frames(5);
        Manager.Close(main);
        World.Frames(5);
        Assert.True(UIManager.CanInputLayer.CanInput, UIManager.CanInputLayer.GetInputLayerString());
    }

    [Fact]
    public void A_drag_turns_the_chapter_but_not_on_the_list()
    {
        var screen = Open<UIScenarioMode_MainChapter>(static chapter =>
            chapter.SetData(ScenarioModeTypes.Main, ScenarioModeReplayTypes.None, 1, 2));
        // Both drags go 250 to the right. The one from 900 begins on the list and leaves chapter 2
        // standing; the one from 300 begins beside it and turns back to chapter 1.
        foreach (var (start, chapter) in new[] { (900, 2), (300, 1) })
        {
            Input.Report(0, TouchPhase.Began, new(start, 400));
            // The frames between the reports let the screen take in touch, movement and release
            // one by one.
            World.Frames(2);
            Input.Report(0, TouchPhase.Moved, new(start + 250, 405));
            World.Frames(2);
            Input.Report(0, TouchPhase.Ended, new(start + 250, 405));
            World.Frames(5);
            Assert.Equal(chapter, screen.ChapterId);
        }
    }

    /// <summary>Also when the player turns to it. Small stories are numbered anew: theirs has nothing to do with it.</summary>
    [Fact]
    public void A_chapter_of_the_main_story_leads_to_the_event_that_it_has_opened()
    {
        // These episodes count as seen, which is what opens the event that chapter 1 leads to.
        foreach (var episode in new long[] { 101, 102, 103 })
            ZorvAccount.Instance.ScenarioHistory.Sync(new ScenarioHistoryDB { ScenarioUniqueId = episode });
        // A small story with the same volume and chapter number is visited first. It must not use
        // up the message that the main story's chapter 1 still has to show.
        Manager.Close(Open<UIScenarioMode_Chapter>(static chapter =>
            chapter.SetData(ScenarioModeTypes.Sub, ScenarioModeReplayTypes.None, 1, 1)));
        var screen = Open<UIScenarioMode_MainChapter>(static chapter =>
            chapter.SetData(ScenarioModeTypes.Main, ScenarioModeReplayTypes.None, 1, 2));
        // Chapter 2 has nothing to tell, so the popup below comes from turning to chapter 1.
        Assert.False(World.Within(3, () => Manager.IsOpened<UIPopup_System>()));
        screen.OnClickPrev();
        Assert.True(World.Within(3, () => Manager.IsOpened<UIPopup_System>()));
    }

    /// <summary>Looking at the picture alone isn't being kept from the menu.</summary>
    [Fact]
    public void The_back_key_skips_a_story_only_where_the_story_offers_it()
    {
        var screen = Open<UIScenarioNew>();
        foreach (var isOffered in new[] { false, true })
        {
            // First without the offer, where the back key must bring no skip popup. Then with it,
            // and with the interface hidden, where the popup must still come.
            screen.buttons.Init(isOffered);
            if (isOffered)
                screen.buttons.OnClickHideUIs();
            screen.OnAndroidBackButton();
            Assert.Equal(isOffered, World.Within(isOffered ? 10 : 1, () => Manager.IsOpened<UIPopup_ScenarioSkip>()));
        }
    }

    [Fact]
    public void The_players_own_answers_have_a_portrait_in_the_log()
    {
        var log = Open<UIScenarioNew>().logPanel;
        log.SceneObject.SetActive(true);
        log.unit.SetLog(ScenarioScriptInfo.FillScriptInfoScript(1, 0, 0, "", 0, 0, 0, "", 0, "[s]네", "", "")!, new ScenarioTask());
        // The portrait appears some frames after SetLog, so it is awaited rather than checked at
        // once.
        Assert.True(World.Until(() => log.unit.portrait.SceneObject.ActiveSelf, 5));
    }
}
