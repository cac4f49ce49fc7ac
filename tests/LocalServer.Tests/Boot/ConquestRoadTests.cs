/*
 * Plays evenings on a conquest map that is not flooded: buying tiles, fighting for bases,
 * collecting, sending students to work, and the opening of the next step. Tests set a fixed clock,
 * have the server prepare the account through Arrive and, where land is already held, Give, and
 * then enter the map from the event's lobby or directly. From there they tap what a player would
 * tap and compare the windows with the client's copy of the account. One test instead starts its
 * battle by plain requests, so that the client meets it at the next login.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>An evening in the dark alleys: land is bought, and fought for.</summary>
[Collection(World.Collection)]
public sealed class ConquestRoadTests : ConquestEvening
{
    /// <summary>
    /// Holder and Base are units on the map. Passed to Give they count as won, otherwise they stand
    /// there to be fought.
    /// </summary>
    private const long Alleys = 81503, Holder = 815101, Base = 815105;

    /// <summary>
    /// Selects the first tile that fits and gives its popup three frames to appear. First throws
    /// when none fits, so a wrong condition fails here and not at a later tap.
    /// </summary>
    private void Choose(Func<ConquestTile, bool> isMeant)
    {
        var tile = Land.Map!.ConquestTileVisualList.First(view => isMeant(view.Data));
        Land.Select(tile);
        world.Frames(3);
    }

    /// <summary>
    /// The long way round, from the event's lobby through a purchase and a battle and back to the
    /// lobby, with nothing given beforehand.
    /// </summary>
    [Fact]
    public void Land_is_bought_and_fought_for_and_the_map_stands_there_again_after_the_battle()
    {
        game.Clock = static () => new DateTime(2026, 3, 4, 19, 0, 0);
        GoHome(Arrive);
        DataManager.Need<EventContentData>().TryGetSeasonInfo(Alleys, EventContentType.Stage, out var season);
        new EventLobbyUIOpener(season!).OpenUI();
        Await(Stands<UIEventLobby>);
        Await(static () => The<UIEventLobby>().contentControllerRoot.ChildCount > 0 && UIManager.CanInputLayer.CanInput);
        The<UIEventLobby>().SceneObject.GetComponentsInChildren<UIEventLobbyContentController_Conquest>()[0].enterConquestButton.Tap();
        // What is new to the player is told before anything can be seen, and then the fog goes before her eyes.
        Await(Stands<UIEventPlayGuide>);
        // Must be checked before IsIdle is polled, because polling closes the guide and lets the
        // fog go.
        Assert.All(Land.Map!.ConquestTileVisualList, static tile => Assert.True(tile.IsFog));
        Await(static () => IsIdle);
        // Step 0 is clear and higher steps stay hidden.
        Assert.All(Land.Map.ConquestTileVisualList, static tile => Assert.Equal(tile.Data.Step > 0, tile.IsFog));

        Choose(static tile => tile.Unit == null && !tile.IsConquested && Land.Map!.IsReachable(tile));
        Land.HexaUIPopup.TileConquestButton.Tap();
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OkButton.Tap();
        // No land was held before, so the count of 1 proves the purchase, and IsIdle that the map
        // has finished showing it.
        Await(static () => ZorvAccount.Instance.ConquestContentObject.ConquestedTileDBs!.Count == 1 && IsIdle);

        Choose(static tile => tile.Unit?.ConquestUnitId == Holder);
        Land.HexaUIPopup.AttackConquestButton.Tap();
        Await(Stands<UIPopup_ConquestBattleEnter_Sub>);
        The<UIPopup_ConquestBattleEnter_Sub>().Tap("enterButton");
        // Taken before another frame runs, while the map's light still rules. The tuple compares
        // by value, so a single setting left behind by the battle makes the comparison fail.
        var lit = LightOfMap;
        Win();
        Assert.Equal(lit, LightOfMap);
        // The map is read again after the battle, and the tile is looked up by its unit and not
        // kept from before.
        Assert.True(Land.Map!.Data.conquestTileList.Find(static tile => tile.Unit?.ConquestUnitId == Holder)!.IsConquested);
        // As before the battle, the way back leads over the event's own place.
        Land.OnBack();
        Await(Stands<UIEventLobby>);
        Await(static () => UIManager.CanInputLayer.CanInput);
        The<UIEventLobby>().OnBack();
        Await(Stands<UILobby>);
    }

    /// <summary>Until then nothing is asked for, so a player that leaves meanwhile loses nothing.</summary>
    [Fact]
    public void The_land_pays_when_its_coins_have_flown_to_the_gauge()
    {
        // Checks the moment of payment: the touch sets the coins flying, and the gold may come
        // only when they have landed.
        game.Clock = static () => new DateTime(2026, 3, 4, 19, 0, 0);
        GoHome(static call =>
        {
            Arrive(call);
            Give(call, Alleys, Holder, Base).Info.CumulatedConditionValue = 100;
        });
        new ConquestUIOpener(Alleys).OpenUI();
        Await(static () => IsIdle);
        var own = Land.Map!.ConquestTileVisualList.First(static view => view.Data.Unit?.ConquestUnitId == Base);
        // Kept before the touch, so that the later wait sees the very first rise.
        var gold = ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gold);
        var coins = Land.SceneObject.GetComponentsInChildren<UIHexaTileCalculateReward>()
            .Where(static coin => coin.Name.StartsWith("HexaTileCalculateReward", StringComparison.Ordinal)).ToArray();
        // Two units are held, and two coins lie on the map.
        Assert.Equal(2, coins.Length);
        var pixel = Land.PixelOf(own);
        Input.Report(0, TouchPhase.Began, pixel);
        Input.Report(0, TouchPhase.Ended, pixel);
        // After 20 frames the coins must still be in flight and input locked. A shorter flight
        // would make this check fail.
        world.Frames(20);
        Assert.True(coins.All(static coin => coin.SceneObject.ActiveSelf) && !UIManager.CanInputLayer.CanInput);
        // The wait ends at the first poll that sees more gold, and by then no coin may be showing
        // any more.
        Await(() => ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gold) > gold);
        Assert.DoesNotContain(coins, static coin => coin.SceneObject.ActiveSelf);
    }

    /// <summary>All that decides over its colours and shadows.</summary>
    private static object LightOfMap => (Light.Current!.Transform.Forward, Light.Current.Color, Lighting.Shade, Lighting.Ambient, Lighting.FogColor,
        Lighting.ShadowDistance, MaterialProperties.Global.GetVector("_ShadowCoordModifier"));

    /// <summary>
    /// Makes the account ready without giving land. Tests that need some call Give afterwards, in
    /// the same server call.
    /// </summary>
    private static void Arrive(ServerCall call)
    {
        Prepare(call);
        Hear(call, 815);
    }

    /// <summary>
    /// Follows one piece of work from choosing the team to the reward, and compares what the popup
    /// showed with what the account received.
    /// </summary>
    [Fact]
    public void Students_work_on_a_base_and_bring_home_what_its_popup_promised()
    {
        game.Clock = static () => new DateTime(2026, 3, 4, 19, 0, 0);
        GoHome(static call =>
        {
            Arrive(call);
            Give(call, Alleys, Holder, Base);
        });
        new ConquestUIOpener(Alleys).OpenUI();
        Await(static () => IsIdle);
        Choose(static tile => tile.Unit?.ConquestUnitId == Base);
        Assert.True(Land.HexaUIPopup.AttackConquestButton.SceneObject.ActiveSelf);
        Land.HexaUIPopup.OperationButton.Tap();
        Await(Stands<UIPopup_Conquest_Operation>);
        var work = The<UIPopup_Conquest_Operation>();
        work.operationEchelonInfo.editEchelonButton.Tap();
        Await(Stands<UIPopup_Conquest_OperationCharEdit>);
        // The team is filled by the automatic choice, so the test depends on no particular
        // student. That somebody was chosen is checked below.
        The<UIPopup_Conquest_OperationCharEdit>().AutoTeamSettingButton!.Tap();
        The<UIPopup_Conquest_OperationCharEdit>().OkButton.Tap();
        Await(() => !Stands<UIPopup_Conquest_OperationCharEdit>() && UIManager.CanInputLayer.CanInput);
        Assert.NotEmpty(work.operationEchelonInfo.Members);
        // Read before the plus button is tapped, so it is the reward of one round. The labels must
        // be bare digits, as this parse throws on "x5" or "1,000".
        var promised = work.rewardGrid.GetComponentsInChildren<UISmallParcelCard>().Sum(static card => long.Parse(card.CountLabel.Text, null));
        // One tap raises the rounds from 1 to 2. If one round promises 5 reports, 10 must arrive,
        // and the gauge must stand at 20 when both are done.
        work.plusButton!.button!.Tap();
        work.StartButton.Tap();
        Await(Stands<UIPopup_System>);
        // Kept while the question is still open, before anything is sent.
        var reports = Reports;
        The<UIPopup_System>().OkButton.Tap();
        Await(Stands<UISweepResult>);
        Assert.Equal(reports + 2 * promised, Reports);
        Assert.Equal(20, ZorvAccount.Instance.ConquestContentObject.ConquestInfoDB!.CumulatedConditionValue);
    }

    /// <summary>
    /// Counts item 11 in the client's account, anew at each use.
    /// </summary>
    private static long Reports => ZorvAccount.Instance.GetCurrentAssetCount(new ParcelInfo(ParcelType.Item, 11, 0));

    /// <summary>
    /// The battle is begun by requests alone, so the server knows of a fight the client never
    /// entered. The next login has to find it, offer it and lead it to its end.
    /// </summary>
    [Fact]
    public void A_battle_that_was_broken_off_is_offered_at_the_next_login_with_the_student_that_was_borrowed_for_it()
    {
        game.Clock = static () => new DateTime(2026, 3, 4, 19, 0, 0);
        GoHome(Arrive);
        var key = ZorvAccount.Instance.AccountInfo.SessionKey;
        Ask<ConquestGetInfoResponse>(new ConquestGetInfoRequest { EventContentId = Alleys }, key);
        // Here a supporter is wanted, because the check below looks for her among the team's
        // Supporters.
        var lent = Ask<ClanAllAssistListResponse>(new ClanAllAssistListRequest { EchelonType = EchelonType.EventContent }, key).AssistCharacterDBs!
            .First(static student => DataManager.Need<CharacterData>().GetCharacterData(student.UniqueId).SquadType == SquadType.Support);
        Ask<ConquestConquerWithBattleStartResponse>(new ConquestConquerWithBattleStartRequest
        {
            EventContentId = Alleys,
            Difficulty = StageDifficulty.Normal,
            TileUniqueId = ConquestTileMap.Find("Alleys")!.conquestUnitList.Find(static unit => unit.ConquestUnitId == Holder)!.TileUniqueId,
            EchelonNumber = 1,
            ClanAssistUseInfo = new ClanAssistUseInfo(lent, 1, 0),
        }, key);
        // Waits for the question instead of the lobby, since the login stops at it.
        ComeAgain(Stands<UIPopup_System>);
        The<UIPopup_System>().OkButton.Tap();
        // The battle is fought out to the end without a tap, hence the longer limit.
        Await(Stands<UIVictory>, 120);
        // Checked while the victory is still showing, as the battle is read from its running task.
        Assert.Contains(TaskManager.Instance.GetTask<ZorvBattleTask>()!.Battle!.Setting.LeftTeam!.Supporters, helper => helper.HeroId == lent.UniqueId);
        Await(static () => The<UIVictory>().showResultButton.isColliderEnabled);
        // The saved stage names the tile that was fought for, and the client must now hold an
        // entry for it.
        Assert.NotNull(ZorvAccount.Instance.ConquestContentObject.GetTileDB(
            ZorvAccount.Instance.ConquestContentObject.ConquestStageSaveDB!.TileUniqueId));
    }

    /// <summary>
    /// Range gives 815101 to 815106, so all but the boss 815107 are held and the attack on it is
    /// open. The clock says 2 March, 19:00, which puts the opening at 04:00 the next morning.
    /// </summary>
    [Fact]
    public void The_map_tells_that_the_boss_has_fallen_and_when_the_way_goes_on()
    {
        game.Clock = static () => new DateTime(2026, 3, 2, 19, 0, 0);
        GoHome(static call =>
        {
            Arrive(call);
            Give(call, Alleys, [.. Enumerable.Range(815101, 6).Select(static unit => (long)unit)]);
        });
        new ConquestUIOpener(Alleys).OpenUI();
        Await(static () => IsIdle);
        Choose(static tile => tile.Unit?.ConquestUnitId == 815107);
        Assert.False(Land.HexaUIPopup.attackDimmed.ActiveInHierarchy);
        Land.HexaUIPopup.AttackConquestButton.Tap();
        Await(Stands<UIPopup_ConquestBattleEnter_Sub>);
        The<UIPopup_ConquestBattleEnter_Sub>().Tap("enterButton");
        // The check handed to Win looks at the operator's words. No operator, or one without text,
        // counts as an empty string and passes.
        Win(static () => Assert.DoesNotContain("먼저 쏘세요", UIManager.Instance.Get<UIOperator>()?.generalOperator.textLabel.Text ?? "",
            StringComparison.Ordinal));
        Assert.Equal("보스를 쓰러뜨렸습니다!", Land.bannerTitle.Text);
        Assert.Equal("다음 구역은 3/3 04:00에 열립니다", Land.bannerText.Text);
    }

    /// <summary>
    /// The boss alone is given. Its condition is met, so the goal must name the day and not ask for
    /// the boss again.
    /// </summary>
    [Fact]
    public void A_boss_that_fell_before_the_next_steps_day_leaves_only_that_day_to_wait_for()
    {
        game.Clock = static () => new DateTime(2026, 3, 2, 19, 0, 0);
        GoHome(static call =>
        {
            Arrive(call);
            Give(call, Alleys, 815107);
        });
        new ConquestUIOpener(Alleys).OpenUI();
        Await(static () => IsIdle);
        Assert.StartsWith("다음 구역은 3/3 04:00에 열립니다", Land.conquestGoal.Text, StringComparison.Ordinal);
        Choose(static tile => tile.Unit?.ConquestUnitId == 815106);
        // With the boss alone in hand, 815106 cannot be attacked, though its popup can be opened.
        Assert.True(Land.HexaUIPopup.attackDimmed.ActiveInHierarchy);
        // The first back closes the tile's popup at once and must leave the map itself open.
        Land.OnAndroidBackButton();
        Assert.False(Land.HexaUIPopup.SelectUI.ActiveSelf);
        Assert.True(Stands<UIConquest>());
        // A locked step can be visited, and there it repeats the time of its opening.
        Land.nextStep.Tap();
        Await(static () => IsIdle && Land.CurrentViewingStep == 1);
        Assert.Equal("3/3 04:00부터 열립니다", Land.stepLockRoot.way.condition.Text);
    }

    /// <summary>
    /// On 4 March the day named in the two tests before, 3 March at 04:00, is past. With the boss
    /// given, step 1 opens on entering.
    /// </summary>
    [Fact]
    public void When_the_boss_has_fallen_the_next_step_opens_before_the_players_eyes_once()
    {
        game.Clock = static () => new DateTime(2026, 3, 4, 19, 0, 0);
        GoHome(static call =>
        {
            Arrive(call);
            Give(call, Alleys, 815107);
        });
        new ConquestUIOpener(Alleys).OpenUI();
        Await(static () => IsIdle && Land.Map!.MaxOpenedStep == 1 && Land.CurrentViewingStep == 1);
        Land.previousStep.Tap();
        Await(static () => IsIdle && Land.CurrentViewingStep == 0);
        // A refresh goes over the same state again. Were the opening not remembered, it would
        // carry the player back to step 1.
        Land.RefreshConquestState(null);
        Await(static () => IsIdle);
        Assert.Equal(0, Land.CurrentViewingStep);
    }
}
