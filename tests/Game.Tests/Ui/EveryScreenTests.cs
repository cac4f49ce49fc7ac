using System.Collections;
using Zorv.ContentBuilder;
using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>Ways that lead from a lobby into every screen that there is, and back.</summary>
public abstract class EveryScreen : ScreenTest
{
    /// <summary>What the program shows before there is a lobby; there is no way behind these.</summary>
    protected static readonly string[] Grounds = ["UITitle", "UITitleVideoPlay", "UIPatchDownload"];

    /// <summary>
    /// The first leaves the back key to what lies below it; the second does then what its opener says; the third asks first;
    /// the next three end with the server's answer. Those of a song are never left by chance, and
    /// an upgrade must be taken.
    /// </summary>
    private static readonly string[] Keyless = ["UIShowFPS", "UITutorialFailure", "UIScenarioNew", "UIAcademyScheduleProgress",
        nameof(UIConquestProgress), Choice, Encounter, nameof(UIMinigameRhythmResult), nameof(UIMinigameRhythmVictoryBase), nameof(UIPopup_MinigameRhythmPause),
        nameof(UIMiniGameShootingGeasSelect)];

    /// <summary>A map behind it waits until the server has taken it.</summary>
    protected const string Choice = nameof(UIEventBuffSelectPopup);

    /// <summary>The board waits for its answers; it stays until its last sentence has been read.</summary>
    protected const string Encounter = nameof(UIPopup_TBGIncounter);

    /// <summary>The screen manager lays it over a long way and takes it away at the end.</summary>
    protected const string Cover = "UILoading";

    /// <summary>
    /// They uncover one thing after another and take the key only in between; the first leads through all others. A map closes its
    /// tile's menu first.
    /// </summary>
    protected static readonly string[] Revealing = [nameof(UIGachaDirecting), nameof(UIRewardConfirm), nameof(UIGachaResult),
        nameof(UIRewardPopup), nameof(UIFavorGrowthDirecting), nameof(UIConquest), nameof(UISchoolDungeonLobby)];

    /// <summary>They lie over a running battle or song, come with it and go with it; a lobby has no way into them.</summary>
    private static readonly string[] OfTheBattle = [nameof(UIBattle), nameof(UIHPBar), nameof(UIDamageFloater), nameof(UIExSkillPlayer),
        nameof(UIOperator),
        nameof(UIBossWarning), nameof(UIExSkillCutin), nameof(UIDebugDamageMeter), nameof(UIMinigameRhythmBattle), nameof(UIMinigameShooting),
        nameof(UIMiniGameShootingHpBar), nameof(UIMiniGameShootingDamageFloater)];

    public static TheoryData<string> Names =>
        [.. ScreenShots.Screens.Select(static screen => screen.Name)
            .Where(static name => name is not (Cover or nameof(UILobby)) && !OfTheBattle.Contains(name)).Order().Where(IsOurs)];

    /// <summary>
    /// `./test` lets several processes share the screens: "2/3" is the second of three. A word takes those whose names hold it.
    /// </summary>
    private static bool IsOurs(string name, int index) => Environment.GetEnvironmentVariable("ZORV_SCREENS") switch
    {
        null or "" => true,
        var share when share.Split('/') is [var part, var parts] => index % int.Parse(parts) == int.Parse(part) - 1,
        var word => name.Contains(word, StringComparison.Ordinal),
    };

    private readonly HashSet<string> shown = [];

    protected EveryScreen()
    {
        MessagingSystem.Instance.AttachListener<UIOpenMessage>(message =>
        {
            shown.Add(((UIOpenMessage)message).UIBase.Name);
            return true;
        });
        // There is no title to go back to, whatever an earlier test has connected.
        AssetHost.Logout = static () => { };
        Screens.Add("ui/UILobby", "ui",
            "screen UILobby:Zorv.Game.Tests.UILobby  IsAddStack\n  plain ground  size=400x400\n  button door  at=0,0 text=Enter\n");
    }

    protected string Story =>
        $"{UIManager.CanInputLayer.GetInputLayerString()} {string.Join(", ", Manager.OpenUIList.Select(static screen => screen.Name))}\n{string.Join("\n", World.Lines)}";

    /// <summary>A presentation waits for its voice, which is read on a thread that keeps to no clock of ours.</summary>
    private static bool IsAtRest => UIManager.CanInputLayer.CanInput && !MediaService.IsBusy;

    /// <summary>Through the lobby's door. Null when it had nothing to show and closed by itself.</summary>
    protected UIBase? Enter(string name, Action<string> open, bool isHurried = false)
    {
        Manager.CloseAll();
        var door = Open<UILobby>().GetComponentInChildren<ZorvButton>()!;
        door.onClick.Set(() => open(name));
        shown.Clear();
        door.Tap();
        Assert.True(isHurried ? World.Within(3, IsThere) : World.Until(IsThere, 3), $"{name} does not open: {Story}");
        // Another one may have opened behind it, and the bar above is still on its way.
        World.Frames(30);
        World.Until(static () => IsAtRest, 1);
        // What was skipped gives the input back.
        if (Manager.Get(name) is UISkip skip)
            skip.Initialize(() => Manager.StartRoutine(GiveInputBack()));
        return Manager.IsOpened(name) ? Manager.Get(name) : null;

        bool IsThere() => shown.Contains(name) && (Manager.Get(name)!.IsAnimationEnd || !Manager.IsOpened(name)) && UIManager.CanInputLayer.CanInput;

        static IEnumerator GiveInputBack()
        {
            yield return null;
            UIManager.CanInputLayer[InputLayer.Temp1] = true;
        }
    }

    protected void GoBack(string name)
    {
        Input.ReportKey(Key.Back);
        World.Frames(5);
        for (var i = 0; i < 80 && Revealing.Contains(name) && Manager.OpenUIList is not [UILobby]; i++)
        {
            World.Frames(20);
            World.Until(static () => IsAtRest, 10);
            Input.ReportKey(Key.Back);
            World.Frames(5);
        }
        if (Keyless.Contains(name))
            Manager.Close(name);
        var isGone = World.Until(() => UIManager.CanInputLayer.CanInput && (Grounds.Contains(name) || !Manager.IsOpened(name)), 3);
        Assert.True(isGone, $"There is no way back from {name}: {Story}");
        // A battle leads back to where it began: an earlier screen's sample may have been at a stage.
        Assert.True(Manager.IsOpened<UILobby>() || Grounds.Contains(name) || name is nameof(UIDefeat) or nameof(UIVictory), $"{name} leads elsewhere: {Story}");
    }

    protected void NothingFailed()
    {
        var errors = World.Lines.Where(static line => line.StartsWith("Error", StringComparison.Ordinal)).ToArray();
        Assert.True(errors.Length == 0, string.Join("\n", errors));
    }
}

[Collection(World.Collection)]
public sealed class EveryScreenTests : EveryScreen, IClassFixture<SampleWorld>
{
    public EveryScreenTests(SampleWorld sample)
    {
        AssetLoader.Source = new CombinedSource(Screens, sample.Assets);
        SampleBattle.LoadTables();
        ClientSaveDataRepository.Instance.Initialize();
        Folders.BuiltIn = WorldBuilder.PackBuiltIn();
        DataManager.LoadDataFromAsset<LocalizeInBuildData>();
        ScreenLooks.Prepare();
    }

    private List<string> FaultsEverywhere(string name, Action<string> open, Action leave)
    {
        var faults = new List<string>();
        foreach (var language in new[] { Language.Kr, Language.Jp })
        {
            GameSetting.Language = language;
            ScreenLooks.RefreshLanguage();
            foreach (var (width, height) in InterfaceCheck.Windows)
            {
                Screen.Resize(width, height);
                if (Enter(name, open) is UIBase screen)
                    faults.AddRange(InterfaceCheck.FaultsOf(screen.SceneObject)
                        .Select(fault => $"{width} x {height}, {language}: {fault}"));
                leave();
            }
        }
        return faults;
    }

    [Theory]
    [MemberData(nameof(Names))]
    public void It_reads_well_in_every_window_and_the_back_key_leaves_it(string name)
    {
        var faults = string.Join("\n", FaultsEverywhere(name, ScreenShots.Open, () => GoBack(name)));
        Assert.True(faults == "", faults);
        NothingFailed();
    }

    /// <summary>Whatever they lead to has been built. The customers' service is a page of the operator's, who isn't here.</summary>
    [Theory]
    [MemberData(nameof(Names))]
    public void None_of_its_buttons_speaks_of_things_to_come(string name)
    {
        var faults = new HashSet<string>();
        var tapped = new HashSet<string>();
        while (Visit() is UIBase screen && Next(screen) is ZorvButton first)
        {
            for (var button = first; button != null; button = screen.Alive() && Manager.IsOpened(name) ? Next(screen) : null)
            {
                ScreenDriver.TapMiddle(button);
                World.Frames(20);
                UIManager.CanInputLayer.ForceTouchOn();
                if (Manager.GetOpened<UIPopup_System>() is UIPopup_System popup && popup.Read("MessageLabels[0]") == ScreenLooks.Localize("Under_Construction"))
                    faults.Add(button.Name);
                foreach (var opened in Manager.OpenUIList.SkipWhile(open => open != screen).Skip(1).Reverse().ToArray())
                    Manager.Close(opened);
                World.Frames(5);
            }
        }
        faults.Remove("serviceCenterButton");
        Assert.True(faults.Count == 0, string.Join(", ", faults));

        // What a button had still under way may come over the next visit. Other tests tell whether a screen opens.
        UIBase? Visit()
        {
            for (var tries = 0; tries < 3; tries++)
                try
                {
                    return Enter(name, ScreenShots.Open, isHurried: tapped.Count > 0 && tries < 2);
                }
                catch (Exception error) when (tapped.Count > 0 && error is Xunit.Sdk.XunitException or InvalidOperationException)
                {
                    World.Frames(120);
                    UIManager.CanInputLayer.ForceTouchOn();
                }
            return null;
        }

        // Of the rows of a list, the first.
        ZorvButton? Next(UIBase screen) => screen.GetComponentsInChildren<ZorvButton>().FirstOrDefault(button =>
            button.GetComponent<TouchArea>() is { Enabled: true } area && InterfaceCheck.FaultOf(area) == null && tapped.Add(button.Name));
    }

    /// <summary>Each hidden part by itself: whatever covers it then is meant to be gone when it is shown.</summary>
    [Theory]
    [MemberData(nameof(Names))]
    public void Its_hidden_parts_have_their_place_pictures_and_texts(string name)
    {
        var screen = Enter(name, ScreenShots.Open);
        var faults = new HashSet<string>();
        if (screen != null)
            Look(screen.Transform);
        Assert.True(faults.Count == 0, string.Join("\n", faults));
        NothingFailed();

        void Look(Transform at)
        {
            for (var i = 0; i < at.ChildCount; i++)
            {
                var part = at.GetChild(i);
                var isHidden = !part.SceneObject.ActiveSelf;
                if (isHidden)
                {
                    part.SceneObject.SetActive(true);
                    World.Frames(2);
                    faults.UnionWith(InterfaceCheck.FaultsOf(part.SceneObject)
                        .Where(static fault => !fault.EndsWith("covers it", StringComparison.Ordinal)));
                }
                Look(part);
                if (isHidden && part.Alive())
                    part.SceneObject.SetActive(false);
            }
        }
    }

    /// <summary>What a screen hides while it opens.</summary>
    private static readonly Dictionary<string, Action> Faces = new()
    {
        ["UIPopup_Sort, every rule"] = static () =>
            Show<UIPopup_Sort>(static popup => popup.Initialize([.. UsualRules], SortingRule.Level, null, null)),
        ["UIPopup_Sort, an event's"] = static () => Show<UIPopup_Sort>(static popup =>
            popup.Initialize([SortingRule.EventToken1, SortingRule.EventToken2, SortingRule.Name, SortingRule.Count],
                SortingRule.EventToken1, null, null)),
        ["UIPopup_Filter, craft"] = static () => Show<UIPopup_Filter>(static popup => popup.InitializeForCraft(CraftFilter.Coin, null)),
        ["UIPopup_Filter, shifting craft"] = static () => Show<UIPopup_Filter>(static popup =>
            popup.InitializeForShiftingCraftRecipe(ShiftingCraftRecipeFilter.ShiftingCraftCategory_BookItem, null)),
        ["UIPopup_Filter, shop"] = static () => Show<UIPopup_Filter>(static popup => popup.InitializeForShop(ShopFilter.Resource1, null,
            new Dictionary<ShopFilter, (long, ParcelType)>
            {
                [ShopFilter.Resource1] = (1, ParcelType.Currency),
                [ShopFilter.Resource2] = (100, ParcelType.Item)
            })),
        ["UIPopup_System, one button"] = static () =>
            Show<UIPopup_System>(static popup => popup.InitializeByMessagePopup("Network_Error_Logout", null)),
        ["UIPopup, one button"] = static () => Show<UIPopup>(static popup =>
            popup.Initialize(1, "POPUP_TITLE_NOTICE", "Network_Error_Logout_Message", null, 0, "BUTTON_OK")),
        ["UIShowFPS, small"] = static () => Show<UIShowFPS>(static screen => screen.SetOpenWindowType(true)),
        ["UITitle, login"] = static () => Title(static title => title.loginGroup),
        ["UITitle, another device's account"] = static () => Title(static title =>
        {
            title.loginGroup.SceneObject.SetActive(true);
            title.loginGroup.platformLoginGroup.SetActive(false);
            return title.loginGroup.migrationCodeLoginGroup.Transform;
        }),
        ["UITitle, terms"] = static () => Title(static title => title.agreementPopup),
        ["UITitle, name"] = static () => Title(static title => title.nicknamePopup),
    };

    private static IEnumerable<SortingRule> UsualRules =>
        Enum.GetValues<SortingRule>().Where(static rule => rule is < SortingRule.EventItem or > SortingRule.EventToken5);

    private static void Show<T>(Action<T> fill) where T : UIBase => UIManager.Instance.OpenAsync<T>(screen => fill(screen));

    private static void Title(Func<UITitle, Component> part) => UIManager.Instance.OpenAsync<UITitle>(null, title =>
    {
        title!.ActivateScreenEvent(false);
        part(title).SceneObject.SetActive(true);
    });

    public static TheoryData<string> FaceNames => [.. Faces.Keys];

    [Theory]
    [MemberData(nameof(FaceNames))]
    public void What_it_hides_at_first_reads_well_too(string face)
    {
        var name = face.Split(',')[0];
        Assert.Empty(FaultsEverywhere(name, _ => Faces[face](), () => Manager.Close(name)));
        NothingFailed();
    }

    /// <summary>The dice journey tells each of its stories in one popup, and what good and bad luck make of them.</summary>
    [Fact]
    public void Every_encounter_of_the_board_has_room_for_its_words()
    {
        var faults = new HashSet<string>();
        foreach (var language in new[] { Language.Kr, Language.Jp })
        {
            GameSetting.Language = language;
            ScreenLooks.RefreshLanguage();
            var popup = (UIPopup_TBGIncounter)Enter(Encounter, ScreenShots.Open)!;
            var (board, random) = (TBGTask.SaveDB, new PseudoRandom(1));
            var met = DataManager.GetTable<MinigameTBGEncounterExcelTable>().Rows().Where(row => row.EventContentId == board.EventContentId);
            foreach (var row in met)
                foreach (var option in DataManager.GetTable<MinigameTBGEncounterOptionExcelTable>().Rows()
                    .Where(option => option.OptionGroupId == row.OptionGroupId))
                    Hear(row, option);
            Manager.Close(Encounter);

            void Hear(MinigameTBGEncounterExcel row, MinigameTBGEncounterOptionExcel option)
            {
                board.Encounter = null;
                var map = board.CurrentMap!;
                var place = map.Objects.Values.First(item => item.ObjectInfo?.ObjectType == row.ObjectType);
                var invoker = map.Objects[place.ServerId] = TBGHexaObjectDB.CreateObjectDB(board, place.ObjectInfo!, place.ServerId, map.MapType,
                    place.Location, row.UniqueId);
                invoker.IsFakeTreasure = false;
                Assert.True(board.TryInvokeEncounter(invoker, out var encounter));
                while (encounter!.EncounterState == TBGEncounterState.Active)
                {
                    // An unopened box would ask a server.
                    if (encounter is not TBGTreasureBoxEncounterDB { Stage: TBGTreasureBoxEncounterDB.TBGTreasureEncounterStage.PreReceiveReward })
                        Look(row, encounter);
                    var before = JsonService.DeserializePlainObject<TBGEncounterDB>(JsonService.SerializePlainObject(encounter))!;
                    Assert.True(encounter.ProcessInput(random, board, option.SlotIndex, out var error), error);
                    foreach (var result in new[] { TBGDiceRollResult.Success, TBGDiceRollResult.Failure })
                        foreach (var isGone in new[] { true, false })
                        {
                            TBGTask.ActivatedTask!.Outcome = new(before, option.SlotIndex, [6, 6, 6, 6], result, option.OptionSuccessParameter,
                                -1, [], isGone);
                            Look(row, null);
                        }
                }
            }

            void Look(MinigameTBGEncounterExcel row, TBGEncounterDB? encounter)
            {
                popup.SetData(encounter);
                World.Frames(1);
                faults.UnionWith(InterfaceCheck.FaultsOf(popup.SceneObject).Select(fault => $"{row.EnemyNameLocalize}, {language}: {fault}"));
            }
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
        NothingFailed();
    }

    [Fact]
    public void The_loading_screen_covers_a_long_way_and_goes()
    {
        Screens.Add("ui/UICafe", "ui", "screen UICafe:Zorv.Game.Tests.UICafe  IsAddStack\n  plain ground  size=400x400\n");
        Open<UILobby>();
        Open<UICafe>();
        World.Frames(60);
        Assert.Equal((true, false), (Manager.IsLoaded(Cover), Manager.IsOpened(Cover)));
        GoBack(nameof(UICafe));
        World.Frames(60);
        Assert.False(Manager.IsOpened(Cover));

        Manager.OpenAsync(Cover);
        Assert.True(World.Until(() => Manager.Get(Cover)!.SceneObject.ActiveSelf, 3));
        Assert.Empty(InterfaceCheck.FaultsOf(Manager.Get(Cover)!.SceneObject));
        Manager.Close(Cover);
        NothingFailed();
    }

    [Fact]
    public void What_a_player_would_stumble_over_is_found()
    {
        Screens.Add("ui/UIFirst", "ui", """
            screen UIFirst
              button covered  at=0,0 text=A
              plain cover  at=0,0 size=400x400
                + TouchArea
              button outside  at=1900,300 text=B
              button half  right=-100 top=40 text=C
              label tiny  at=0,-400 size=100x40 text=Much_too_long_for_such_a_small_place
              sprite nothing  at=0,-500 sprite=Nothing
              label speechless  at=0,-600 size=600x60 key=Nothing
              sprite paper  at=900,-500 size=500x140 sprite=Button_White
                label faint  fill text=E color=white
              button good  at=0,500 text=D
            """);
        string[] expected =
        [
            "covered: 'cover' covers it", "faint: the text", "half: it reaches out of the window", "nothing: there is no sprite 'Nothing'",
            "outside: it lies outside the window",
            "speechless: there is no text 'Nothing'", "tiny: the text",
        ];
        Assert.Equal(expected, InterfaceCheck.FaultsOf(Open<UIFirst>().SceneObject)
            .Select(static fault => fault.Replace("paper/", "")["UIFirst/".Length..].Split(" \"")[0]).Order());
    }

    [Theory]
    [MemberData(nameof(Names))]
    public void Each_of_its_buttons_can_be_pressed(string name)
    {
        var isLeft = false;
        var tried = new List<string>();
        for (var i = 0; ; i++)
        {
            var screen = Enter(name, ScreenShots.Open);
            // The first one is left by signing.
            if (Revealing.Skip(1).Contains(name))
                World.Frames(500);
            // Some come only when a presentation is over.
            if (!isLeft && Next() == null)
                World.Within(3, () => Next() != null || !Manager.IsOpened(name));
            // What an earlier touch has opened over the rest goes by the back key, and the screen stays.
            if (!isLeft && tried.Count > 0 && Next() == null && screen != null && screen.GetComponentsInChildren<TouchArea>()
                .Any(static area => InterfaceCheck.FaultOf(area)?.EndsWith("covers it", StringComparison.Ordinal) == true))
            {
                screen.OnAndroidBackButton();
                World.Frames(30);
                Assert.True(Manager.IsOpened(name), $"No touch leads back. Tried: {string.Join(", ", tried)}.");
            }
            if (Next() is not TouchArea button)
            {
                // Transitions end by themselves, or with what comes behind them.
                isLeft = isLeft || Grounds.Contains(name) || name == Revealing[0] || name is nameof(UIBridge) or Choice or Encounter
                    || World.Until(() => !Manager.IsOpened(name), 3);
                break;
            }
            tried.Add(button.Name);
            button.Tap();
            Assert.True(World.Until(static () => UIManager.CanInputLayer.CanInput, 3), $"{name} is blocked after '{button.Name}': {Story}");
            isLeft |= !Manager.IsOpened(name);

            TouchArea? Next() => screen == null ? null : screen.GetComponentsInChildren<TouchArea>().Where(IsButton).ElementAtOrDefault(i);
        }
        Assert.True(isLeft, $"No touch leads back. Tried: {string.Join(", ", tried)}.");
        NothingFailed();

        static bool IsButton(TouchArea area) =>
            area.Enabled && (area.GetComponent<ZorvButton>() != null || area.GetComponent<ZorvToggle>() != null)
            && InterfaceCheck.FaultOf(area) == null;
    }
}

[Collection(World.Collection)]
public sealed class EveryScreenWithoutAssetsTests : EveryScreen, IClassFixture<SampleWorld>
{
    /// <summary>Tables and the player's choices are read before there is a lobby; pictures and sounds may fail at any time.</summary>
    public EveryScreenWithoutAssetsTests()
    {
        SampleBattle.LoadTables();
        ClientSaveDataRepository.Instance.Initialize();
        DeviceSaveDataRepository.Instance.Initialize();
        SampleAccount.KnowStories();
    }

    [Theory]
    [MemberData(nameof(Names))]
    public void It_is_entered_and_left(string name)
    {
        HearOut(Enter(name, screen => Manager.OpenAsync(screen)));
        GoBack(name);
        NothingFailed();
    }

    /// <summary>A first visit may be explained. The guide comes to an end without her figure and her voice.</summary>
    private void HearOut(UIBase? screen)
    {
        for (var taps = 0; taps < 9 && Guide() is UITutorialCharacterDialog guide; taps++)
        {
            Tap(guide);
            World.Within(0.5f, () => Guide() == null);
        }

        UITutorialCharacterDialog? Guide() => screen == null ? null : screen.GetComponentInChildren<UITutorialCharacterDialog>();
    }
}
