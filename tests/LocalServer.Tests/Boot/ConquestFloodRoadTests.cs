/*
 * Plays visits to a conquest map whose land can be flooded, driving client and local server
 * together through the real windows. Most tests set the clock, let the server write what the
 * player already holds, go home, and then open the map, because the map shows what the server's
 * books say when it is entered. Arrive does this in one go, while Come and OpenLand are its
 * halves, for tests that must change the books in between. Later changes go through AtServer and
 * show after the map is opened or returned to. Waiting is done by polling IsIdle, which also
 * closes the guide.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>Evenings at the old quay: the flood comes, land is won back, steps open on other maps.</summary>
[Collection(World.Collection)]
public sealed class ConquestFloodRoadTests : ConquestEvening
{
    /// <summary>
    /// Always and Lamp share the number 8220 but are different things: Always is passed as a land,
    /// Lamp is compared with an item's UniqueId.
    /// </summary>
    private const long Quay = 82203, Always = 8220, FirstBoss = 822107, SecondBoss = 822208, Lamp = 8220;

    /// <summary>
    /// Without further arguments taken is an empty array, so the player arrives with the land known
    /// but nothing given to her.
    /// </summary>
    private void Arrive(long land, DateTime now, params long[] taken)
    {
        Come(land, now, taken);
        OpenLand(land);
    }

    /// <summary>
    /// Waits for idleness twice, since the map may be idle for a moment between the guide and what
    /// follows it. With one wait the next tap could fall into a banner or a change of step.
    /// </summary>
    private void OpenLand(long land)
    {
        new ConquestUIOpener(land).OpenUI();
        Await(static () => IsIdle);
        // What the land has to tell comes after its guide.
        world.Frames(10);
        Await(static () => IsIdle);
    }

    private void Come(long land, DateTime now, params long[] taken)
    {
        // The clock stands still at this time for the whole test, so no day passes while frames
        // are run.
        game.Clock = () => now;
        GoHome(call =>
        {
            Prepare(call);
            Hear(call, 822);
            Hold(call, land, now, taken);
        });
    }

    /// <summary>
    /// Gives the land with the units in taken and sets ErodedUntil a day behind now, which leaves
    /// one day of flood to catch up with. It can run again later through AtServer, to add units or
    /// to move that time.
    /// </summary>
    private static void Hold(ServerCall call, long land, DateTime now, params long[] taken)
    {
        Light(call);
        var book = Give(call, land, taken);
        book.Info.CumulatedConditionValue = 120;
        book.ErodedUntil = now.AddDays(-1);
    }

    /// <summary>The last step asks for a lamp.</summary>
    private static void Light(ServerCall call)
    {
        // Adds the lamp when it is lacking, so a second Hold in the same test does not put another
        // one in the book.
        if (!call.Read(Books.Items).Exists(static item => item.UniqueId == Lamp))
            call.Change(Books.Items).Add(new() { ServerId = call.NextNumber(), UniqueId = Lamp, StackCount = 1 });
    }

    /// <summary>
    /// Hold is not used here, because it would hand over the lamp. Both bosses are given instead,
    /// so that the lamp is the one condition left for the last step.
    /// </summary>
    [Fact]
    public void What_the_lighthouse_still_waits_for_is_sold_by_the_event_s_stall()
    {
        game.Clock = static () => new(2026, 3, 25, 19, 0, 0);
        GoHome(static call =>
        {
            Prepare(call);
            Hear(call, 822);
            // Set to the present and not a day back as in Hold, so no past day of flood mixes into
            // this visit.
            Give(call, Quay, FirstBoss, SecondBoss).ErodedUntil = call.Now;
        });
        OpenLand(Quay);
        // Steps count from 0. One tap leads to step 2, which can be looked at while it is still
        // locked.
        Land.nextStep.Tap();
        Await(static () => IsIdle && Land.CurrentViewingStep == 2);
        var conditions = Land.stepLockRoot;
        Assert.True(conditions.way.metSign.ActiveInHierarchy && conditions.item.lockedSign.ActiveInHierarchy);
        conditions.item.infoDetailButton!.Tap();
        Await(static () => Stands<UIEventShop>() && The<UIEventShop>().eventShopTab.Current == ShopCategoryType.EventContent_0);
        // Nothing is bought: the lamp is written straight into the server's book while the stall
        // stands open. Going back must then be enough for the map to notice it and open step 2.
        AtServer(Light);
        The<UIEventShop>().OnBack();
        Await(static () => IsIdle && Land.Map!.MaxOpenedStep == 2);
    }

    /// <summary>By then the next land is open, too, and each keeps what is its own.</summary>
    [Fact]
    public void Behind_the_land_s_close_its_lobby_still_hands_out_what_it_earned()
    {
        // Both events are made known, but land is given at the quay alone. That lets the last
        // assertion tell the two gauges apart: 230 at the quay, 0 in the alleys.
        const long Alleys = 81504;
        game.Clock = static () => new(2026, 4, 2, 19, 0, 0);
        GoHome(static call =>
        {
            Prepare(call);
            Hear(call, 815);
            Hear(call, 822);
            Give(call, Quay, FirstBoss).Info.CumulatedConditionValue = 230;
        });
        // Entered first, so that the client holds the alleys as its current land when the quay's
        // lobby collects.
        OpenLand(Alleys);
        DataManager.Need<EventContentData>().TryGetSeasonInfo(Quay, EventContentType.Stage, out var season);
        new EventLobbyUIOpener(season!).OpenUI();
        AwaitScreen<UIEventLobby>();
        var way = The<UIEventLobby>().SceneObject.GetComponentsInChildren<UIEventLobbyContentController_Conquest>()[0];
        // A gauge of 230 is good for two collections. In both rounds the way to the map must be
        // hidden behind the collect button, and after the second the collect button must be gone.
        for (var full = 2; full > 0; full--)
        {
            Assert.False(way.enterConquestButton.SceneObject.ActiveInHierarchy);
            // Read anew in each round, so the second wait cannot be satisfied by the gold of the
            // first.
            var gold = Gold;
            way.collectButton.Tap();
            // Gold alone is not enough to go on: the popup's continue button appears later, and
            // the tap needs it.
            Await(() => Gold > gold && Stands<UIRewardPopup>() && The<UIRewardPopup>().continueButtonParent.ActiveInHierarchy);
            The<UIRewardPopup>().Tap("continueButton");
            // The next round taps the lobby again, so the popup must be closed and input free.
            Await(static () => !UIManager.Instance.IsOpened<UIRewardPopup>() && UIManager.CanInputLayer.CanInput);
        }
        Assert.False(way.collectButton.SceneObject.ActiveInHierarchy);
        // The map itself is closed.
        way.enterConquestButton.Tap();
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OnBack();
        Await(static () => !UIManager.Instance.IsOpened<UIPopup_System>() && UIManager.CanInputLayer.CanInput);
        OpenLand(Alleys);
        // The client keeps one land at a time in ConquestContentObject. After the return it must
        // be that of the alleys, untouched by the two collections made for the quay.
        Assert.Equal((Alleys, 0), (ZorvAccount.Instance.ConquestContentObject.ConquestInfoDB!.EventContentId,
            ZorvAccount.Instance.ConquestContentObject.ConquestInfoDB.CumulatedConditionValue));
    }

    private static long Gold => ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gold);

    /// <summary>
    /// The first boss is given, so step 1 opens on entering, and boxes are laid on the tiles of
    /// that very step that carry an object. Both events then have a banner to show in the same
    /// visit.
    /// </summary>
    [Fact]
    public void On_another_device_the_fog_goes_before_what_was_found_below_it()
    {
        // Come and not Arrive, because the boxes must be in the book before the map is opened for
        // the first time.
        Come(Quay, new(2026, 3, 22, 19, 0, 0), FirstBoss);
        AtServer(static call => call.Change(Books.Conquests)[Quay].Boxes.AddRange(ConquestTileMap.Find("Ebb_Piers")!.conquestTileList
            .Where(static tile => tile is { Step: 1, ConquestObject: not null }).Select(tile => new ConquestTreasureBoxDB
            {
                ConquestObjectDBId = call.NextNumber(),
                EventContentId = Quay,
                Difficulty = StageDifficulty.Normal,
                TileUniqueId = tile.TileUniqueId,
                ObjectId = 8220203,
            })));
        List<string> told = [];
        // OpenLand would wait until everything is over, and the banners would have passed unread.
        new ConquestUIOpener(Quay).OpenUI();
        Await(() =>
        {
            // It closes the guide on the way.
            _ = IsIdle;
            // Land can be read only once the window is open, and the first polls come before that.
            if (!UIManager.Instance.IsOpened<UIConquest>())
                return false;
            // A banner stays for many frames, so a text is noted once, in the order of its first
            // appearance.
            if (Land.bannerText.Text is var text && !told.Contains(text))
                told.Add(text);
            return told.Contains(ScreenLooks.Localize("UI_Conquest_Box_Complete", Land.LocalizeTreasureBox));
        });
        // The wait ends in the poll that notes the box's text, so that text is the last entry.
        // With the list "step open, box" the fog has index 0 and 0 < 1 holds. A missing step text
        // gives -1 and fails on the first half.
        Assert.True(told.IndexOf(ScreenLooks.Localize("UI_Conquest_Step_Open")) is >= 0 and var fog && fog < told.Count - 1, string.Join(", ", told));
    }

    /// <summary>
    /// Wins a flooded tile back through the map's own popups, with nobody working there.
    /// </summary>
    [Fact]
    public void A_flooded_pier_is_won_back_in_a_fight()
    {
        Arrive(Quay, new(2026, 3, 23, 19, 0, 0), 822101, 822102);
        // Single also checks the number: one day of flood puts an enemy on exactly one tile here,
        // and none or two would throw.
        var flooded = Land.Map!.ConquestTileVisualList.Single(static view => view.Data.HasErosionEnemy);
        Assert.True(flooded.RefreshCache.IsEroded && flooded.eroded.ActiveInHierarchy && flooded.UnitVisual != null);
        // No wave may be left to play, or it would run into the selection that follows.
        Assert.Empty(Land.Flood.Waves);
        Land.Select(flooded);
        world.Frames(3);
        Land.HexaUIPopup.AttackConquestButton.Tap();
        Await(Stands<UIPopup_Conquest_RemoveErosionUnit>);
        The<UIPopup_Conquest_RemoveErosionUnit>().StartButton.Tap();
        Win();
        // Land.Map is asked for again, since the map is set up anew after the battle.
        Assert.DoesNotContain(Land.Map!.Data.conquestTileList, static tile => tile.HasErosionEnemy);
    }

    /// <summary>They know the place, and bring the student along who was lent to them.</summary>
    [Fact]
    public void Those_that_work_on_a_flooded_base_win_it_back_for_half_the_price()
    {
        // The order matters: the base must be held and the students placed on it before the flood
        // arrives, so the flood is held back first and released later.
        const long Base = 822105;
        var evening = new DateTime(2026, 3, 24, 19, 0, 0);
        Come(Quay, evening);
        // Hold takes a day off, so passing tomorrow sets ErodedUntil to this very evening. Until
        // it is moved back, no day of flood is due.
        AtServer(call => Hold(call, Quay, evening.AddDays(1), Base, FirstBoss));
        var key = ZorvAccount.Instance.AccountInfo.SessionKey;
        // A main student is looked for, as she joins the main slots of the team below.
        var lent = Ask<ClanAllAssistListResponse>(new ClanAllAssistListRequest { EchelonType = EchelonType.EventContent }, key).AssistCharacterDBs!
            .First(static student => DataManager.Need<CharacterData>().GetCharacterData(student.UniqueId).SquadType == SquadType.Main);
        Ask<ConquestGetInfoResponse>(new ConquestGetInfoRequest { EventContentId = Quay }, key);
        // Three students of the player's own and the lent one make the 4 members the popup must
        // show.
        var team = new EchelonDB();
        team.MainSlotServerIds.AddRange(ZorvAccount.Instance.EchelonInfo.GetEchelon(EchelonType.Conquest, 1)!.MainServerId.Take(3));
        Ask<ConquestConquerDeployEchelonResponse>(new ConquestConquerDeployEchelonRequest
        {
            EventContentId = Quay,
            Difficulty = StageDifficulty.Normal,
            TileUniqueId = ConquestTileMap.Find("Ebb_Piers")!.conquestUnitList.Find(static unit => unit.ConquestUnitId == Base)!.TileUniqueId,
            EchelonDB = team,
            ClanAssistUseInfo = new ClanAssistUseInfo(lent, 0, 3),
        }, key);
        // From the 24th back to the 23rd, 19:00: now one day of flood is due, and opening the map
        // brings it upon the base.
        AtServer(call => call.Change(Books.Conquests)[Quay].ErodedUntil = evening.AddDays(-1));
        OpenLand(Quay);

        var flooded = Land.Map!.ConquestTileVisualList.Single(static view => view.Data.HasErosionEnemy).Data;
        Land.Select(Land.Map.Find(flooded.TileUniqueId)!);
        world.Frames(3);
        Land.HexaUIPopup.AttackConquestButton.Tap();
        Await(Stands<UIPopup_Conquest_RemoveErosionUnit>);
        var workers = The<UIPopup_Conquest_RemoveErosionUnit>().operationEchelonInfo;
        Assert.Equal(4, workers.Members.Count());
        // Those who work there do the fighting, so the team is shown as locked and cannot be
        // edited.
        Assert.True(workers.echelonChangeLock.ActiveInHierarchy && !workers.editEchelonButton.SceneObject.ActiveInHierarchy);
        var (points, land) = (Points, ZorvAccount.Instance.ConquestContentObject);
        // The last argument tells whether the workers' price is meant. If it is 5 with them, it
        // must be 10 without, and the points must fall by 5 after the battle.
        var price = land.EntryCost(flooded, flooded.Unit!.ConquestUnitExcel, true).Amount;
        Assert.Equal(land.EntryCost(flooded, flooded.Unit.ConquestUnitExcel, false).Amount, 2 * price);
        The<UIPopup_Conquest_RemoveErosionUnit>().StartButton.Tap();
        Win();
        Assert.Equal(points - price, Points);
        Assert.DoesNotContain(Land.Map!.Data.conquestTileList, static tile => tile.HasErosionEnemy);
    }

    /// <summary>
    /// Reads the account at each use, so the value before the battle has to be kept in a local.
    /// </summary>
    private static long Points => ZorvAccount.Instance.GetCurrentAssetCount(new ParcelInfo(CurrencyTypes.ActionPoint, 0));

    /// <summary>
    /// Both bosses and the lamp from Hold meet all that step 2 asks for, so the map goes there by
    /// itself after opening.
    /// </summary>
    [Fact]
    public void The_last_step_opens_on_a_map_of_its_own_and_the_player_is_taken_there()
    {
        Arrive(Quay, new(2026, 3, 25, 19, 0, 0), FirstBoss, SecondBoss);
        Await(static () => IsIdle && Land.CurrentViewingStep == 2 && Land.Map!.MaxOpenedStep == 2);
        // As from the map's information to a base: what was asked for there waits for the other map.
        var isThere = false;
        Land.MoveCameraToStage(0, () => isThere = Land.Map != null && Land.CurrentViewingStep == 0);
        Await(() => IsIdle && isThere);
        Land.nextStep.Tap();
        Await(static () => IsIdle && Land.CurrentViewingStep == 1);
        // Going to the hard side and back must keep the step: the player left step 1 and has to
        // find it again, although step 2 is open.
        Land.challengeButton.Tap();
        Await(static () => IsIdle && Land.CurrentStageDifficulty == StageDifficulty.VeryHard);
        Assert.True(Land.stepLockRoot.SceneObject.ActiveInHierarchy);
        Land.challengeButton.Tap();
        Await(static () => IsIdle && Land.CurrentStageDifficulty == StageDifficulty.Normal);
        Assert.Equal(1, Land.CurrentViewingStep);
    }

    /// <summary>
    /// The dot on the information button is lit by the flood and must go out once the popup has
    /// been looked at. It is closed directly, and a few frames let the map refresh the dot.
    /// </summary>
    [Fact]
    public void A_step_that_goes_under_is_shown_and_looked_up()
    {
        Arrive(Quay, new(2026, 3, 26, 19, 0, 0), FirstBoss, 822201, 822202);
        Assert.True(Land.Map!.ConquestTileVisualList.Count(static view => view.eroded.ActiveInHierarchy) > 2);
        Assert.True(Land.ErosionInfoButtonYellowDot.ActiveInHierarchy);
        Land.ErosionInfoButton.Tap();
        Await(Stands<UIPopup_Conquest_Erosion>);
        UIManager.Instance.Close<UIPopup_Conquest_Erosion>();
        world.Frames(3);
        Assert.False(Land.ErosionInfoButtonYellowDot.ActiveInHierarchy);
    }

    /// <summary>
    /// Three visits are compared: dark before 822305 is won, lit with the operator's words at the
    /// first visit after it, and lit without them at the next.
    /// </summary>
    [Fact]
    public void The_lighthouse_shines_when_its_boss_has_fallen_and_again_at_each_visit()
    {
        var evening = new DateTime(2026, 3, 25, 19, 0, 0);
        Arrive(Quay, evening, FirstBoss, SecondBoss);
        Await(static () => IsIdle && Land.CurrentViewingStep == 2);
        Assert.False(Shines);
        // The server learns of the victory while the map is open. The map has to be left and
        // entered again to see it.
        AtServer(call => Hold(call, Quay, evening, FirstBoss, SecondBoss, 822305));
        Leave();
        new ConquestUIOpener(Quay).OpenUI();
        // The words must be caught before IsIdle is polled, as they may be over by the time the
        // map is idle.
        Await(static () => UIManager.Instance.GetOpened<UIOperator>()?.generalOperator.textLabel.Text is { Length: > 0 });
        Await(static () => IsIdle && Shines);
        Leave();
        new ConquestUIOpener(Quay).OpenUI();
        Await(static () => IsIdle && Shines);
        Assert.False(UIManager.Instance.IsOpened<UIOperator>());

        // Waits until home takes input again, and checks that no operator is left over that could
        // be mistaken for one of the next visit.
        void Leave()
        {
            Land.OnBack();
            Await(IsHome);
            Await(static () => UIManager.CanInputLayer.CanInput);
            Assert.False(UIManager.Instance.IsOpened<UIOperator>());
        }
    }

    /// <summary>
    /// No visual under number 1 counts as dark, and so does a beam whose width is 0.5 or less,
    /// which lets the beam grow before it is seen as lit.
    /// </summary>
    private static bool Shines => PropAnimationVisualManager.Instance.GetPoropAnimationVisual(1) is IPropAnimationVisual tower
        && tower.SceneObject.Transform.Find("Beam")!.LocalScale.X > 0.5f;

    /// <summary>Asked once, when the first chapter has been read.</summary>
    [Fact]
    public void A_chapter_of_the_story_leads_to_the_land_that_is_always_open()
    {
        game.Clock = static () => new DateTime(2026, 6, 12, 19, 0, 0);
        GoHome(static call =>
        {
            Prepare(call);
            // The episodes are written as read, so opening the chapter is enough to raise the
            // question and no scenario has to be played.
            call.Change(Books.Stories).Histories.AddRange(new long[] { 101, 102, 103 }.Select(episode => new ScenarioHistoryDB
            {
                ScenarioUniqueId = episode,
                ClearDateTime = call.Now,
            }));
        });
        UIManager.Instance.OpenAsync<UIScenarioMode_MainChapter>(static chapter =>
            chapter.SetData(ScenarioModeTypes.Main, ScenarioModeReplayTypes.None, 1, 1));
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OkButton.Tap();
        Await(Stands<UIEventLobby>);
        // The lobby stands before its content is loaded. Without this wait the array in the next
        // line could be empty and [0] would throw.
        Await(static () => The<UIEventLobby>().contentControllerRoot.ChildCount > 0 && UIManager.CanInputLayer.CanInput);
        The<UIEventLobby>().SceneObject.GetComponentsInChildren<UIEventLobbyContentController_Conquest>()[0].enterConquestButton.Tap();
        Await(Stands<UIScenarioNew>);
    }

    /// <summary>
    /// Goes through real touches and not Land.Select, so the way from a pixel to a tile is tested
    /// as well.
    /// </summary>
    [Fact]
    public void The_same_land_can_be_visited_when_its_month_is_over_and_is_found_under_the_finger_in_a_window_of_another_shape()
    {
        Arrive(Always, new(2026, 6, 12, 19, 0, 0));
        Assert.True(Land.IsMainStory && !Land.ErosionInfoButton.SceneObject.ActiveInHierarchy);
        // The window must have its new shape before the pixel is worked out, since PixelOf answers
        // for the view as it is then.
        Screen.Resize(960, 720);
        world.Frames(120);
        var pixel = Land.PixelOf(Land.Map!.ConquestTileVisualList.First(static view => view.Data.Unit == null && Land.Map!.IsReachable(view.Data)
            && !view.Data.IsConquested));
        Assert.InRange(pixel.X, 0, 960);
        Input.Report(0, TouchPhase.Began, pixel);
        Input.Report(0, TouchPhase.Ended, pixel);
        world.Frames(5);
        Land.HexaUIPopup.TileConquestButton.Tap();
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OkButton.Tap();
        // Nothing was given at the start, so a count of 1 is the tile just bought.
        Await(static () => ZorvAccount.Instance.ConquestContentObject.ConquestedTileDBs!.Count == 1 && IsIdle);
    }
}
