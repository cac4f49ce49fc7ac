using Zorv.Accounts;
using Zorv.App;
using Zorv.Assets;
using Zorv.Battles;
using Zorv.ContentBuilder;
using Zorv.Engine;
using Zorv.Engine.Desktop;
using Zorv.Presentation;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>Battles to watch, fought and shown as in the game: "Battle_Street_1" and so on, or `./play --battle STAGE`.</summary>
internal static class BattleView
{
    private static readonly string[] Stages = ["Street_1", "Park_1", "Harbour_1", "Harbour_Boss", "Arena_1", "Prologue_1"];

    public static void Register()
    {
        foreach (var stage in Stages)
            Register(stage, stage, BattleTypes.None);
        Register("Raid", "Raid_King_1", BattleTypes.SingleRaid);
        // Each boss's move: `--after 30` shows it being announced.
        foreach (var move in new[] { "Bell_15", "Tide_15", "King_1_15", "Street_S20", "Park_P20", "Harbour_H20" })
            Register("Raid_" + move, "Raid_" + move, BattleTypes.SingleRaid);
        // Land that is fought for: an alley without lights, and a pier without the sea.
        Register("Alley", "815001", BattleTypes.None);
        Register("Ebb", "822021", BattleTypes.None);
        Register("Ebb_Night", "822001", BattleTypes.None);
    }

    private static void Register(string name, string stage, BattleTypes type) =>
        Shots.Register("Battle_" + name, () => Open(SampleBattle.Create(stage, 1, type: type)!, isAuto: true),
            static () => Task is { Handler.BattleState: BattleSceneState.InBattle });

    /// <summary>Any other stage of the world; false when there is none of that name.</summary>
    public static bool RegisterStage(string stage)
    {
        if (SampleBattle.Create(stage, 1) == null)
            return false;
        Register(stage, stage, BattleTypes.None);
        return true;
    }

    private static ZorvBattleTask? Task => TaskManager.Instance.GetTask<ZorvBattleTask>();

    public static bool IsSeen => TaskManager.IsAlive && Task is { Handler.BattleState: not BattleSceneState.None };

    /// <summary>In the window, with the cards in the player's hand.</summary>
    public static int Watch(Window window, Options options)
    {
        Take(new BuiltContent());
        if (BattleReport.Find(options) is not BattleSetting setting)
            return 2;
        Scenes.Load("Battle", () =>
        {
            Own(setting.LeftTeam!);
            Open(setting, isAuto: false, options.HasMeter);
            BattleExit.Ending = () => AskForMore(options);
        }, SceneMode.Single);
        window.Run();
        return 0;
    }

    private static void AskForMore(Options options) => UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
        popup.InitializeOkCancel(ScreenLooks.Localize("POPUP_TITLE_NOTICE"), ScreenLooks.Localize("UI_Battle_More"),
            ScreenLooks.Localize("UI_Gacha_Again"), ScreenLooks.Localize("UI_Battle_Enough"),
            () => Task!.StartGame(BattleReport.Find(options)!, options.HasMeter ? ShowMeter : null), GameLoop.Quit));

    private static void ShowMeter() =>
        UIManager.Instance.OpenAsync<UIDebugDamageMeter>(null, static meter => meter.Initialized(Task!.Battle!));

    /// <summary>As it lies in the sample world: nothing is downloaded here, voices neither.</summary>
    public static void Take(BuiltContent content)
    {
        AssetLoader.Source = content;
        MediaService.Unpatched = key => content.Find(key.ToLowerInvariant())?.Location;
    }

    /// <summary>The pause and the results show the player's own students.</summary>
    private static void Own(TeamSetting team)
    {
        ZorvAccount.Instance.AccountInfo.Level = 1;
        ZorvAccount.Instance.CharacterInventory.Sync(team.Starters.Concat(team.Supporters).Select(static hero =>
        {
            var student = CharacterDBFactory.Create(hero.HeroId);
            student.ServerId = hero.ServerId;
            student.Level = hero.Level;
            student.StarGrade = hero.Grade;
            return student;
        }), true);
    }

    public static void Open(BattleSetting setting, bool isAuto, bool hasMeter = false)
    {
        ScreenShots.Begin();
        DeviceSaveDataRepository.Instance.Initialize();
        ClientSaveDataRepository.Instance.Initialize();
        TaskManager.Instance.Initialize();
        // Without a server there is no memory of what was explained.
        TaskManager.Instance.GetTask<TutorialTask>()!.SetSkipTutorialIds();
        ClientSaveDataRepository.Instance.Get<AutoSkillUse>().SetAutoUseSkill(setting.BattleType, isAuto);
        Task!.StartGame(setting, hasMeter ? ShowMeter : null);
    }
}
