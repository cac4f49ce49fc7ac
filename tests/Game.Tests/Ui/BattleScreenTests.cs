/*
 * Checks the screens and overlays that belong to a battle: damage ranking, floating numbers,
 * health bars, pause options, warnings, enemy lists, returned fees and spoken comments. The tests
 * open them without a running battle screen and call directly what a battle would call, then let
 * frames run and read labels, places and transparency. Only the health bar test starts a battle,
 * without a display, to get a real fighter. Waits have a time limit because screens open, fade and
 * load over several frames.
 */
using Zorv.ContentBuilder;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Ui;

/// <summary>What lies over a battle and works without one.</summary>
[Collection(World.Collection)]
public sealed class BattleScreenTests(SampleWorld sample) : SampleScreenTest(sample)
{
    /// <summary>
    /// The same id goes into the account and into the member list, which is how the meter finds the
    /// player's own row.
    /// </summary>
    private const long Player = 7;

    [Fact]
    public void The_player_is_always_in_the_ranking_and_rows_go_over_to_newcomers()
    {
        ZorvAccount.Instance.AccountInfo.AccountServerId = Player;
        ZorvAccount.Instance.AccountInfo.Nickname = "Mina";
        // Four rows for five members, so one member is always left out.
        Screens.Add("ui/UIFirst", "ui", "screen UIFirst\n  box meter:UIDamageMeter  size=600x700\n    grid grid  cell=560x120 per=1\n"
            + string.Concat(Enumerable.Range(0, 4).Select(static i => $"      use DamageRow  index={i}\n")));
        var meter = Open<UIFirst>().GetComponentInChildren<UIDamageMeter>(includeInactive: true)!;
        meter.Initialize();
        var members = new RaidMemberCollection([new(1, 10001, "A", 900), new(2, 10002, "B", 800), new(3, 10003, "C", 700),
            new(4, 10004, "D", 600), new(Player, 10006, "Mina", 100)]);
        meter.RefreshDamageMeter(new DamageUpdatedEventArgs(0, members));
        Assert.Equal((5, 900), (meter.PlayerRank, meter.HighestDamage));
        // Mina has the least damage but still gets the first row; the three others follow by
        // damage, and D finds no place.
        Assert.Equal(["Mina", "A", "B", "C"], meter.uiElements.Select(static row => row.nameLabel.Text));

        // D rises from 600 to 5600 and takes rank 1, which pushes C to rank 4 and out. D moves
        // into the row C had, so the rows no longer stand in the order of their ranks.
        members.AddDamage(4, 0, 5000);
        meter.RefreshDamageMeter(new DamageUpdatedEventArgs(0, members));
        // C fell out; the others keep their rows.
        Assert.Equal([("Mina", 5), ("A", 2), ("B", 3), ("D", 1)], meter.uiElements.Select(static row => (row.nameLabel.Text, row.Rank)));
    }

    [Theory]
    [InlineData(5, 5, "what strikes at one moment stands side by side")]
    [InlineData(60, 20, "new ones take the place of older ones")]
    public void Numbers_of_one_moment_can_be_read(int hits, int most, string why)
    {
        var screen = Open<UIDamageFloater>();
        // The cover is its own anchor for the numbers, so all hits start from one point. No frame
        // runs between them, which makes them one moment.
        var cover = new SceneObject("cover").AddComponent<GroundObstacleVisual>();
        cover.Floater = cover.Transform;
        for (var i = 0; i < hits; i++)
            screen.OnBlocked(cover);
        var places = screen.GetComponentsInChildren<DamageFloater>().Select(static shown => shown.Transform.LocalPosition).ToArray();
        var word = screen.GetComponentsInChildren<DamageFloater>()[0].GetComponentInChildren<Label>()!.PrintedSize;
        // Places are tried by chance: now and then one isn't found.
        Assert.True(places.Length >= 3 && places.Length <= most, $"{places.Length}: {why}");
        // Each number is compared with those before it, so each pair is checked once. Two may
        // share a height if a word's width lies between them, or a column if 50 units do.
        foreach (var (i, place) in places.Index())
            Assert.All(places[..i], other =>
                Assert.True(Math.Abs(place.X - other.X) >= word.X || Math.Abs(place.Y - other.Y) >= 50, $"{place} lies over {other}"));
    }

    /// <summary>Each is lent out many times in a battle.</summary>
    [Fact]
    public void A_balloon_is_as_large_as_when_it_opened_first()
    {
        var balloon = Open<UIHPBar>().GetComponentInChildren<EmojiTweener>(includeInactive: true)!;
        // An object counts as active only if all its parents are, so the whole chain up to the
        // root is switched on.
        for (var above = balloon.Transform; above != null; above = above.Parent)
            above.SceneObject.SetActive(true);
        var sizes = new List<float>();
        for (var i = 0; i < 2; i++)
        {
            balloon.PlayOnTween();
            World.Frames(30);
            // M11 of the world matrix holds the horizontal scale, with that of all parents
            // included. A second opening that started from the shrunken size would differ here.
            sizes.Add(balloon.turnOnTween.Transform.World.M11);
            balloon.PlayOffTween();
            World.Frames(30);
        }
        Assert.Equal(sizes[0], sizes[1], 1e-6);
        // After closing, the balloon is less than a fifth of its open size, so the equal sizes
        // above don't come from one that never moved.
        Assert.True(sizes[0] > balloon.turnOnTween.Transform.World.M11 * 5);
    }

    [Fact]
    public void An_unhurt_students_bar_fades_and_the_first_hit_brings_it_back()
    {
        var run = new HeadlessBattle(SampleBattle.Create("Street_1", 1)!);
        // The fighter is taken from the active characters, so the battle has to start first.
        run.Start();
        var fighter = run.Battle.PlayerGroup.ActiveCharacters.First();
        var visual = new SceneObject("fighter").AddComponent<CharacterVisual>();
        visual.Character = fighter;
        var bar = Open<UIHPBar>().LoadCharacterHpBar(visual);
        World.Frames(10);
        // The bar is visible at first, fades within 3 seconds while the student is unhurt, and
        // must be back two frames after losing half of the hit points.
        Assert.Equal(1, Seen());
        Assert.True(World.Until(() => Seen() == 0, 3));
        fighter.AddHitPoint(-fighter.HitPoint / 2);
        World.Frames(2);
        Assert.Equal(1, Seen());

        float Seen() => bar.hpBarSlider.GetComponent<Widget>()!.Alpha;
    }

    [Fact]
    public void What_is_set_in_a_pause_stays_set_however_the_player_leaves()
    {
        var screen = Open<UIPause_Option>();
        var rows = screen.GetComponentsInChildren<UIPopup_Option_Item>(includeInactive: true);
        var music = (UIPopup_Option_SoundToggle)rows.Single(static row => row.OptionType == OptionType.BGM);
        var cutIn = (UIPopup_Option_Toggle)rows.Single(static row => row.OptionType == OptionType.SkillCutIn);
        // The three buttons work as one choice, with the middle one set at first. The test picks
        // the third, which is stored as Never.
        Assert.Equal([false, true, false], cutIn.Toggle.Select(static toggle => toggle.Value));
        music.Slider.Value = 0.25f;
        Tap(music.Toggle);
        Tap(cutIn.Toggle[2]);
        // The chosen one can't be taken back.
        Tap(cutIn.Toggle[2]);
        // The screen is left by the back key and not by a button of its own, and the settings must
        // be kept all the same.
        Input.ReportKey(Key.Back);
        Assert.True(World.Until(() => !Manager.IsOpened<UIPause_Option>(), 3));

        var (device, client) = (DeviceSaveDataRepository.Instance.Get<DeviceOption>(),
            ClientSaveDataRepository.Instance.Get<ClientOption>());
        // Sound belongs to the device's save data, the cut-in to the client's. Muting leaves the
        // volume of 0.25 as it was, so it is still there when the sound is turned on again.
        Assert.Equal((Mute.On, 0.25f, SkillCutIn.Never, true),
            (device.BGM.Mute, device.BGM.Volume, client.SkillCutIn, client.IsNotFirstOpen));
    }

    [Fact]
    public void A_warning_goes_by_itself_each_time()
    {
        // The second round finds a warning that closes itself only the first time.
        for (var i = 0; i < 2; i++)
        {
            Manager.OpenAsync<UIBossWarning>();
            Assert.True(World.Until(() => Manager.IsOpened<UIBossWarning>(), 3));
            // Being closed isn't enough: the warning must also give input back, or the player
            // could touch nothing afterwards.
            Assert.True(World.Until(() => !Manager.IsOpened<UIBossWarning>() && UIManager.CanInputLayer.CanInput, 5));
        }
    }

    [Fact]
    public void Enemies_of_several_battles_are_listed_once_the_strongest_kind_first()
    {
        var grounds = DataManager.Need<CampaignData>().GetAllStage().Select(static stage => stage.GroundId).Where(static id => id > 0)
            .Distinct().ToArray();
        // Every ground is passed twice, so enemies are sure to occur more than once and must still
        // be listed once.
        var enemies = UIEnemyInfoPopup.FindEnemies([.. grounds, .. grounds]);
        Assert.NotEmpty(enemies);
        Assert.Equal(enemies.Select(static row => row.Id).Distinct(), enemies.Select(static row => row.Id));
        // Only the kinds are compared, so the order among enemies of the same kind is left open.
        Assert.Equal(enemies.OrderByDescending(static row => (int)row.TacticEntityType).Select(static row => row.TacticEntityType),
            enemies.Select(static row => row.TacticEntityType));
    }

    [Theory]
    [InlineData(UIFormation.From.Scenario, 107, "an episode on a map")]
    [InlineData(UIFormation.From.StoryStrategy, 8101, "its map")]
    [InlineData(UIFormation.From.EventSubStage, 0, "a stage of an event")]
    public void Whoever_chooses_a_team_can_look_at_the_enemies(UIFormation.From from, long stageId, string why)
    {
        // The 0 in the case stands for any event stage with a ground, looked up here so that the
        // case doesn't depend on a fixed id.
        if (stageId == 0)
            stageId = DataManager.GetTable<EventContentStageExcelTable>().Rows().First(static stage => stage.GroundID > 0).Id;
        // EnemiesOf returns the action that fills the popup, or null if it finds nothing to show;
        // the popup is opened with that action.
        var fill = FormationStage.EnemiesOf(from, stageId);
        Assert.True(fill != null, why);
        var popup = Open(fill);
        Assert.True(World.Until(() => popup.EnemyInfoScrollView.Count > 0, 3), why);
        Assert.NotEqual("", popup.StageNameLabel.Text);
    }

    /// <summary>After a chase it is a ticket, not action points.</summary>
    [Fact]
    public void A_lost_battle_names_what_came_back()
    {
        var ticket = new ParcelInfo(CurrencyTypes.ChaserTotalTicket, 1);
        var popup = Open<UIReturnParcels>(popup => popup.SetData([ticket]));
        var texts = popup.GetComponentsInChildren<Label>().Select(static label => label.Text).ToArray();
        var names = DataManager.Need<LocalizeEtcData>();
        Assert.Contains(texts, text => text.Contains(names.GetName(ticket.Key.Type, ticket.Key.Id)));
        // The ticket's name alone would not be enough: a text that also named action points would
        // tell the player of something that never came back.
        Assert.DoesNotContain(texts, text => text.Contains(names.GetName(ParcelType.Currency, (long)CurrencyTypes.ActionPoint)));
    }

    /// <summary>Lines of one moment go by their row; no later one overtakes those that wait already.</summary>
    [Fact]
    public void Comments_come_in_the_order_of_their_moments()
    {
        var screen = Open<UIOperator>();
        // In the second moment the defeat is shown first but heard second, because lines of one
        // moment follow their rows. The adventure line comes a frame later and has to wait behind
        // both.
        OperatorCondition[][] moments =
        [
            [OperatorCondition.WeekDungeonCombatStart],
            [OperatorCondition.ArenaCombatDefeat, OperatorCondition.SchoolDungeonCombatStart],
            [OperatorCondition.AdventureCombatStart],
        ];
        foreach (var moment in moments)
        {
            // All lines of a moment are handed over before a frame passes; the frame after them
            // separates it from the next.
            Array.ForEach(moment, screen.Show);
            World.Frames(1);
        }
        var heard = new List<OperatorCondition>();
        var texts = DataManager.Need<LocalizeData>();
        // Each waits for its voice, which other threads load.
        World.Until(() =>
        {
            var said = DataManager.Need<OperatorData>();
            foreach (var condition in moments.SelectMany(static moment => moment).Except(heard).ToArray())
                if (said.GetOperatorExcelsFromCondition(condition)
                    .Any(line => texts.GetText(line.TextLocalizeKey) == screen.generalOperator.textLabel.Text))
                    heard.Add(condition);
            return heard.Count == 4;
        }, 30);
        Assert.Equal([OperatorCondition.WeekDungeonCombatStart, OperatorCondition.SchoolDungeonCombatStart,
            OperatorCondition.ArenaCombatDefeat, OperatorCondition.AdventureCombatStart], heard);
    }
}
