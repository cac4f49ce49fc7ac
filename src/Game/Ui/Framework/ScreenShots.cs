/*
 * Registers named pictures with Shots, giving each an action that sets it up and, for many, a test
 * that tells when it can be taken. An action calls Begin first, which closes what the last picture
 * left and sets account, stories and language anew, and then opens a screen or a single part with
 * sample data. Register makes one picture for each type in Screens through Open, and adds further
 * ones by hand for states that the plain sample doesn't show. As screens load asynchronously, the
 * tests ask UIManager again for the screen and fail quietly while it is missing.
 */
namespace Zorv.Ui;

/// <summary>Screens as `./play --shot` shows them, filled with something to look at.</summary>
public static class ScreenShots
{
    /// <summary>No way leads to these, and no template draws them.</summary>
    private static readonly Type[] Undrawn = [typeof(UITSSInventory), typeof(UIPopup_CraftTicketUse), typeof(UIEquipmentGrowth_Enchant)];

    /// <summary>These are made like screens, but stand within others.</summary>
    private static readonly Type[] Parts = [typeof(UIMinigameLobbyBgmInfo), typeof(UIMinigameStartBgmInfo)];

    /// <summary>
    /// Found by reflection, so a new class derived from UIBase gets a picture without being entered
    /// anywhere. The two lists above leave out exact types: a class derived from one of those would
    /// still appear. The query runs anew whenever it is read.
    /// </summary>
    public static IEnumerable<Type> Screens =>
        typeof(UIBase).Assembly.GetTypes()
        .Where(static type => type.IsSubclassOf(typeof(UIBase)) && !type.IsAbstract && !Undrawn.Contains(type)
            && !Parts.Contains(type));

    /// <summary>Over whatever is open, filled by its own sample: first the account, which decides whether the screen is open to it.</summary>
    public static void Open(string screen) => UIManager.Instance.GetAsync(screen, found =>
    {
        // Filling goes in three steps: SampleLoading before the screen is opened, as it sets what
        // opening depends on; Sample in the first callback of OpenAsync; SampleOpened once it is
        // open. What needs the opened screen belongs in the last.
        found?.SampleLoading();
        UIManager.Instance.OpenAsync(screen, static loaded =>
        {
            // Its own world is the ground.
            if (loaded.GetComponent<ScreenStage>() != null)
                UIManager.Instance.Close<UITitleVideoPlay>();
            loaded.Sample();
        }, static opened => opened.SampleOpened());
    });

    /// <summary>
    /// Begin has to stay the first call of an action, since it closes the open screens and resets
    /// the account; samples set before it could be lost.
    /// </summary>
    public static void Register()
    {
        foreach (var screen in Screens)
            Shots.Register(screen.Name, () =>
            {
                // The lambda holds its own `screen`, as foreach makes a new variable for each
                // round. The property pattern in the test is false for null as well, so it may be
                // asked before the screen is loaded.
                Begin();
                Open(screen.Name);
            }, () => UIManager.Instance.Get(screen.Name) is { SceneObject.ActiveSelf: true } && RunSample.IsReady);
        Shots.Register(nameof(UICampaignVictory), static () =>
        {
            Begin();
            UIManager.Instance.OpenAsync<UICampaignVictory>(beforeLoading: static screen => screen.ShowSample());
        }, static () => UIManager.Instance.IsOpened<UICampaignVictory>());
        Shots.Register(nameof(UIVictory), static () =>
        {
            Begin();
            // The title's video, opened by Begin, is closed first, so that the timeline's figures
            // are seen and not the video.
            UIManager.Instance.Close<UITitleVideoPlay>();
            // Before the team that has won.
            FigureShots.Play("Timelines/Victory");
            Open(nameof(UIVictory));
        }, static () => UIManager.Instance.Get(nameof(UIVictory)) is { SceneObject.ActiveSelf: true } && RunSample.IsReady);
        Shots.Register("UICampaignTurn", static () =>
        {
            Begin();
            // A static switch, set before Open so that it already stands when the screen's sample
            // methods run.
            UICampaign.SamplesTurn = true;
            Open(nameof(UICampaign));
        }, static () => UIManager.Instance.Get(nameof(UICampaign)) is { SceneObject.ActiveSelf: true });
        Shots.Register("Tutorial", static () =>
        {
            Begin();
            // The popup gets its text before it opens; the guide follows from a routine that
            // starts after opening, since it points at the popup's button. The text has a Korean
            // and a Japanese line, so both scripts are seen at once.
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.Initialize("편성을 저장했습니다.\n編成を保存しました。", null),
                static popup => UIManager.Instance.StartRoutine(GuideLater(popup)));
        });
        Shots.Register("FX_Touch", static () =>
        {
            Begin();
            // Three routines run side by side, one for each finger, with their own delay and
            // place.
            foreach (var finger in new[] { 0, 1, 2 })
                UIManager.Instance.StartRoutine(TouchLater(finger));
        });
        Shots.Register("ListSorts", static () =>
        {
            Begin();
            var characters = DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter()
                .Select(static id => new CharacterObject(CharacterDBFactory.Create(id))).ToList();
            // The three bars stand one above the other at heights 300, 0 and -300. The character
            // bar gets real characters, the other two empty lists.
            Part<UICharacterSort>("CharacterSort", 300)
                .Initialize(characters, CharacterSortingService.CharacterEchelonSortingList, null, SortingRule.StarGrade,
                    SortingOrder.Descending, SquadType.Main, null);
            Part<UIItemSort>("ListSort", 0)
                .Initialize([], ItemSortingService.ItemInventorySortingList, null, SortingRule.Name, SortingOrder.Ascending,
                    ItemFilter.Coin, false);
            Part<UIFurnitureSort>("FurnitureSort", -300)
                .Initialize([], FurnitureSortingService.FurnitureListSortingList, null, SortingRule.ComfortBonus, SortingOrder.Descending);
        });
        Shots.Register("LogPopup", static () =>
        {
            Begin();
            // The messages are numbered with two digits, from "01" to "40", which shows at a
            // glance where the log is scrolled to.
            Part<LogPopup>("LogPopup", 0)
                .Open([.. Enumerable.Range(1, 40)
                    .Select(static line => new LogCacher.Log { message = $"{line:00}: 서버에 연결했습니다. サーバーに接続しました。\n" })]);
        });
        Shots.Register("TopBar", static () =>
        {
            Begin();
            // The level is set in the account and in the currency record, and both before the bar
            // is created, so that it finds its values when it starts. Action points carry the
            // present as their time of update, so no time has passed over the 48.
            ZorvAccount.Instance.AccountInfo.Level = 10;
            ZorvAccount.Instance.CurrencyInfo.DBCache = new AccountCurrencyDB
            {
                AccountLevel = 10,
                CurrencyDict = new()
                {
                    [CurrencyTypes.Gold] = 1234567,
                    [CurrencyTypes.GemPaid] = 400,
                    [CurrencyTypes.GemBonus] = 1200,
                    [CurrencyTypes.ActionPoint] = 48
                },
                UpdateTimeDict = new() { [CurrencyTypes.ActionPoint] = ServerClock.Now },
            };
            // Its way back leads to the screen that it belongs to.
            var screen = TemplateBuilder.Build("screen Bar:UILoading\n  use Backdrop picture=\n  use TopBar title=UI_Sort", "TopBar",
                static part =>
                    AssetLoader.Source.Find("ui/parts/" + part.ToLowerInvariant()) is AssetEntry entry
                    ? System.Text.Encoding.UTF8.GetString(AssetLoader.Source.Read(entry)) : null);
            // The screen is built from the text above instead of being opened by UIManager, and
            // its parts are read from "ui/parts/" under lower-case names. It is created right
            // below the screen root, and the bar's tween is started by hand.
            screen.Create(UIManager.Instance.screenRoot.Transform).GetComponentInChildren<UITop>()!.PlayTween(true);
        });
        Shots.Register("Memory", static () =>
        {
            Begin();
            var characters = DataManager.Need<CharacterData>();
            // Shots.Who chooses the student by DevName, "Ren" if none is given. First throws when
            // nobody among the released students has that name.
            var student = characters.GetCharacterIdsByStudentAndReleaseFilter()
                .First(id => characters.GetCharacterData(id).DevName == (Shots.Who ?? "Ren"));
            // The test waits for Container and not merely for the active screen, since the lobby
            // is open before its memory is there.
            UIManager.Instance.OpenAsync<UILobby>(lobby => lobby.SampleMemory(student));
        }, static () => UIManager.Instance.Get<UILobby>() is { Container: not null });
        Shots.Register("LandPays", static () =>
        {
            Begin();
            // Like the campaign's switch, this has to stand before Open starts the screen's
            // samples.
            UIConquest.SamplesHarvest = true;
            Open(nameof(UIConquest));
        }, static () => UIManager.Instance.Get<UIConquest>() is { SceneObject.ActiveSelf: true });
        Shots.Register("LandLocked", static () =>
        {
            Begin();
            UIConquest.SampledStep = 2;
            Open(nameof(UIConquest));
        }, static () => UIManager.Instance.Get<UIConquest>() is { SceneObject.ActiveSelf: true });
        Shots.Register("LandShop", static () =>
        {
            Begin();
            // The second tab is chosen in the callback after opening, while the event must be
            // known before loading.
            UIManager.Instance.OpenAsync<UIEventShop>(beforeLoading: static screen => screen.SampleLoading(SampleEvent.Quay),
                opendCallback: static screen => screen.SampleSecondTab());
        }, static () => UIManager.Instance.Get<UIEventShop>() is { SceneObject.ActiveSelf: true });
        Shots.Register("EventPlace", static () =>
        {
            Begin();
            UIManager.Instance.OpenAsync<UIAcademyLocation>(static screen => screen.Sample(809));
        }, static () => UIManager.Instance.Get<UIAcademyLocation>() is { SceneObject.ActiveSelf: true });
        // Each row is a picture's name, the banner, whether the token is held and whether it runs
        // out. "RecruitChoiceEnds" is banner 7 with a token held and running out; the "Used" ones
        // show the same banners without a token.
        foreach (var (name, banner, isHeld, isExpiring) in new[]
        {
            ("RecruitNewcomer", 6, true, false), ("RecruitNewcomerUsed", 6, false, false),
            ("RecruitChoice", 7, true, false), ("RecruitChoiceEnds", 7, true, true), ("RecruitChoiceUsed", 7, false, false),
        })
            Shots.Register(name, () =>
            {
                Begin();
                UIManager.Instance.OpenAsync<UIGacha>(screen => screen.SampleToken(banner, isHeld), screen =>
                {
                    // The expiry is sampled after opening, on top of the token that was set
                    // before.
                    if (isExpiring)
                        screen.SampleExpiry();
                });
            }, static () => UIManager.Instance.Get<UIGacha>() is { SceneObject.ActiveSelf: true });
        Shots.Register("BoxGifts", static () =>
        {
            Begin();
            // The test looks at the result's own node, not the screen's: the screen is active
            // earlier, and a picture taken then would lack the gifts.
            UIManager.Instance.OpenAsync<UIEventBoxGacha>(beforeLoading: static screen => screen.SampleLoading(),
                opendCallback: static screen => screen.SampleGifts());
        }, static () => UIManager.Instance.Get<UIEventBoxGacha>() is { resultUI.SceneObject.ActiveSelf: true });
        Shots.Register("ExchangeMade", static () =>
        {
            Begin();
            // As with the gifts, the picture waits for the inner `made` part, which SampleMade can
            // fill only after opening.
            UIManager.Instance.OpenAsync<UIShiftingCraft>(opendCallback: static screen => screen.SampleMade());
        }, static () => UIManager.Instance.Get<UIShiftingCraft>() is { made.SceneObject.ActiveSelf: true });
        Shots.Register("StageTooDear", static () =>
        {
            Begin();
            UIManager.Instance.OpenAsync<UIPopup_StageInfo_New>(static popup => popup.Sample(5));
        }, static () => UIManager.Instance.Get<UIPopup_StageInfo_New>() is { SceneObject.ActiveSelf: true });
        Shots.Register("RegionRewards", static () =>
        {
            Begin();
            // The reward window is reached by the same handler that a click calls, so it needs a
            // screen that is filled and open.
            UIManager.Instance.OpenAsync<UIStageSelect>(static screen => screen.Sample(),
                static screen => screen.chapterWidgets.OnClickChapterReward());
        }, static () => UIManager.Instance.Get<UIStageSelect>() is { SceneObject.ActiveSelf: true });
        Shots.Register("EliminateEntry", static () =>
        {
            Begin();
            UIManager.Instance.OpenAsync<UIPopup_RaidEnter>(static popup => popup.SampleEliminate());
        }, static () => UIManager.Instance.Get<UIPopup_RaidEnter>() is { SceneObject.ActiveSelf: true });
        Shots.Register("RaidRoom", static () =>
        {
            Begin();
            UIManager.Instance.OpenAsync<UIPopup_RaidEnter>(static popup => popup.SampleRoom());
        }, static () => UIManager.Instance.Get<UIPopup_RaidEnter>() is { SceneObject.ActiveSelf: true });
        Shots.Register("RaidLobbyWithRoom", static () =>
        {
            Begin();
            // The sample goes into shared raid data and not into the screen, which is why the
            // callback ignores its argument.
            UIManager.Instance.OpenAsync<UIRaidLobby>(static _ => RaidSamples.Fill(hasRoom: true));
        }, static () => UIManager.Instance.Get<UIRaidLobby>() is { SceneObject.ActiveSelf: true });
        Shots.Register("WorldRaidLock", static () =>
        {
            Begin();
            // Filled before the screen is asked for, as no callback fills it later.
            WorldRaidSamples.FillLock();
            UIManager.Instance.OpenAsync<UIWorldRaidLobby>();
        }, static () => UIManager.Instance.Get<UIWorldRaidLobby>() is { SceneObject.ActiveSelf: true });
        Shots.Register("WorldRaidOver", static () =>
        {
            Begin();
            WorldRaidSamples.FillOver();
            UIManager.Instance.OpenAsync<UIWorldRaidLobby>();
        }, static () => UIManager.Instance.Get<UIWorldRaidLobby>() is { SceneObject.ActiveSelf: true });
        Shots.Register("EliminateLobbyWithRoom", static () =>
        {
            Begin();
            // The raid data is filled twice: once so that it exists before the lobby loads, then
            // again with a room in the callback. The view is chosen when the lobby is open.
            RaidSamples.FillEliminate();
            UIManager.Instance.OpenAsync<UIEliminateRaidLobby>(static _ => RaidSamples.FillEliminate(hasRoom: true),
                static lobby => lobby.ShowMapView(RaidSeasonType.Open));
        }, static () => UIManager.Instance.Get<UIEliminateRaidLobby>() is { SceneObject.ActiveSelf: true });
        Shots.Register("EliminateLobbyList", static () =>
        {
            Begin();
            RaidSamples.FillEliminate();
            // The test asks for ActiveInHierarchy, so the list counts as shown only when the nodes
            // above it are active too.
            UIManager.Instance.OpenAsync<UIEliminateRaidLobby>(null, static lobby => lobby.ShowListView(0));
        }, static () => UIManager.Instance.Get<UIEliminateRaidLobby>() is { listView.SceneObject.ActiveInHierarchy: true });
        Shots.Register("BattleLost", static () =>
        {
            Begin();
            UIManager.Instance.OpenAsync<UIBattleResult>(null, static screen => screen.SampleLost(10003));
        }, static () => UIManager.Instance.Get<UIBattleResult>() is { SceneObject.ActiveSelf: true });
        Shots.Register("BoardPlan", static () =>
        {
            Begin();
            UITBGCampaign.SamplesPlan = true;
            Open(nameof(UITBGCampaign));
        }, static () => UIManager.Instance.Get(nameof(UITBGCampaign)) is { SceneObject.ActiveSelf: true });
        // The enum's name is part of the picture's name, as in "EncounterEnemyBoss"; renaming a
        // value renames its picture.
        foreach (var kind in new[] { TBGObjectType.EnemyBoss, TBGObjectType.EnemyMinion, TBGObjectType.Facility, TBGObjectType.TreasureBox })
            Shots.Register($"Encounter{kind}", () =>
            {
                Begin();
                UIManager.Instance.OpenAsync<UIPopup_TBGIncounter>(popup => popup.Sample(kind));
            }, static () => UIManager.Instance.Get<UIPopup_TBGIncounter>() is { SceneObject.ActiveSelf: true });
        // Gives "UserInfoRecord" and "UserInfoSupport"; a further tab needs just an entry in this
        // array.
        foreach (var tab in new[] { UIUserInfoTab.Record, UIUserInfoTab.Support })
            Shots.Register($"UserInfo{tab}", () =>
            {
                Begin();
                UIManager.Instance.OpenAsync<UIPopup_UserInfo>(popup => popup.Show(tab));
            }, static () => UIManager.Instance.Get<UIPopup_UserInfo>() is { SceneObject.ActiveSelf: true });
        Shots.Register("UIToast", static () =>
        {
            Begin();
            // The tasks must be set up before ToastTask can be fetched. The language is read after
            // Begin, which may have changed it.
            TaskManager.Instance.Initialize();
            var toasts = TaskManager.Instance.GetTask<ToastTask>()!;
            var isJapanese = GameSetting.Language == Language.Jp;
            toasts.ShowToast(isJapanese ? "編成を保存しました。" : "편성이 저장되었습니다.", ToastType.Social_Center, 5);
            toasts.ShowToast(isJapanese ? "スキルポイントが足りません" : "스킬 포인트가 모자랍니다", ToastType.Tactic_Left, 5);
            toasts.ShowMissionToast(isJapanese ? "任務を3回クリアする" : "임무를 3회 완료하기", "", 5, 2, 3);
        });
    }

    /// <summary>A part of screens by itself.</summary>
    private static T Part<T>(string name, float height) where T : Component
    {
        // A panel of its own on the screen root's layer stands in for the screen around the part.
        // `height` moves it up or down from the middle, so several parts can share a picture.
        var panel = new SceneObject(name,
            UIManager.Instance.screenRoot.Transform)
        { Layer = UIManager.Instance.screenRoot.SceneObject.Layer }.AddComponent<Panel>();
        panel.Transform.LocalPosition = new(0, height, 0);
        // Loaded at once and not in the background, so the caller can fill the part straight away.
        // The name serves as node name and as address below "ui/parts/".
        return AssetLoader.LoadNow($"ui/parts/{name}").As<Template>()!.Create(panel.Transform).GetComponent<T>()!;
    }

    /// <summary>Screens outlive scenes, so those of the shot before are closed.</summary>
    public static void Begin()
    {
        // ScreenLooks.Localize looks up texts here, so the table is loaded once, before a screen
        // needs it.
        if (!DataManager.Has<LocalizeInBuildData>())
            DataManager.LoadDataFromAsset<LocalizeInBuildData>();
        // Closed before the account changes beneath them, so that no old screen meets the new
        // data.
        UIManager.Instance.CloseAll();
        SampleAccount.LoadSaves();
        // A screen that tells its first story stays hidden behind it, whatever an earlier picture has forgotten.
        if (DataManager.Has<ContentsScenarioData>())
            SampleAccount.KnowStories();
        // What the last picture's account had not reached yet, or had still to be given, is no matter of this one.
        ZorvAccount.Instance.AccountInfo.AccountDB = null;
        // Attendance and conditions are set up after AccountDB is cleared, so that they start from
        // the emptied account.
        ZorvAccount.Instance.Attendance.Initialize();
        ZorvAccount.Instance.OpenCondition.Initialize();
        // A missing or unknown name leaves the language as it is. The comparison minds case: "Jp"
        // is known, "jp" is not.
        if (Enum.TryParse<Language>(GameMain.GivenLanguage, out var language))
            GameSetting.Language = language;
        // Comes after the language is set, since it chooses letters, atlas and captions by it and
        // then refreshes the labels.
        ScreenLooks.RefreshLanguage();
        // Popups and signs are made to stand over something.
        UIManager.Instance.OpenAsync<UITitleVideoPlay>();
    }

    private static System.Collections.IEnumerator TouchLater(int finger)
    {
        // The fingers follow each other at 0.30, 0.36 and 0.42 seconds and stand at a quarter,
        // half and three quarters of the width, so the picture catches the effect at three ages.
        yield return new WaitRealSeconds(0.3f + finger * 0.06f);
        TouchEffectCreater.Instance.CreateEffect(finger, new(Screen.Width * (finger + 1) / 4f, Screen.Height / 2f));
    }

    /// <summary>The guide and the pointer of a tutorial's steps, over a popup.</summary>
    private static System.Collections.IEnumerator GuideLater(UIPopup_System popup)
    {
        // Gives the popup time to settle before the pointer copies the place of its button.
        yield return new WaitRealSeconds(0.3f);
        var guide = ResourceService.Load<Template>("UI/Parts/TutorialGuide")!.Create(popup.Transform)
            .GetComponent<UITutorialCharacterDialog>()!;
        var pointer = ResourceService.Load<Template>("UI/Parts/TutorialPointer")!.Create(popup.Transform);
        // The position in the world is copied, not the local one, because button and pointer may
        // hang below different parents.
        pointer.Transform.Position = popup.ConfirmButton.Transform.Position;
        // The text follows a moment after the guide is created, 0.4 seconds after the routine
        // began.
        yield return new WaitRealSeconds(0.1f);
        guide.tutorialCharacterChat.dialogBox.Show("선생님, 여기를 눌러 주세요!\n先生、ここを押してください！");
    }
}
