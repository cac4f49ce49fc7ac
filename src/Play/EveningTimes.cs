using System.Diagnostics;
using System.Numerics;
using Zorv.App;
using Zorv.Assets;
using Zorv.Core;
using Zorv.Engine;
using Zorv.Engine.Desktop;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>
/// `./play --road FOLDER --timed`: how long a player looks at the old picture after each tap of an evening. Each screen is opened for the
/// first time since the program's start, and counts once everything that it shows is loaded and drawn.
/// </summary>
internal sealed class EveningTimes(Window window, string folder) : SilentWalk(window, folder, "Times")
{
    private const double LongestWait = 60, Glance = 0.5;

    private readonly Window window = window;

    protected override void Play()
    {
        AssetHost.Logout();
        Until("the title", static () => Road.IsTitleWaiting);
        Wait<UILobby>("the lobby after the login", 2, TapTitle);
        if (Screens.IsOpened<UINotice>())
            Screens.Get<UINotice>()!.OnBack();
        Until("the lobby", Stands<UILobby>);
        Wait<UICharacterCollection>("students", 0.3, () => Press(Screens.Get<UILobby>()!.CharacterInventoryButton));
        Wait<UICharacterDetail>("one student", 0.3,
            () => Press(Screens.Get<UICharacterCollection>()!.GetComponentsInChildren<UICharacterCollectionUnit>()[0].detailButton));
        Wait<UILobby>("back to the lobby", 0.3, static () => Screens.ToLobby(null));
        Wait<UIWork>("work", 0.3, () => Press(Screens.Get<UILobby>()!.StageSelectButton));
        Wait<UIStageSelect>("stages", 0.3, () => Press(Screens.Get<UIWork>()!.missionButton));
        Wait<UIPopup_StageInfo_New>("one stage", 0.3,
            () => Press(Screens.Get<UIStageSelect>()!.GetComponentsInChildren<StageSelectListItem>()
            .Select(static item => item.EnterButton).Last(static button => button is { SceneObject.ActiveInHierarchy: true })));
        Wait<UIFormation>("formation", 0.3, () => Press(Screens.Get<UIPopup_StageInfo_New>()!.okButton));
        // The students come running before the fight. What a battle shows later goes on loading all the while.
        var go = Wait("a battle's first picture", 2, static () => IsShown<UITimelinePlayer>()
            || IsShown<UIBattle>(), () => Press(Screens.Get<UIFormation>()!.ActionButton));
        Wait("a battle's first shot", 5, static () => TaskManager.Instance.GetTask<ZorvBattleTask>()?.Battle?.AllAliveCharacters
            .Exists(static fighter => fighter.HitPointRate < BasisPoint.One) == true, go);
        Until("the battle", Stands<UIBattle>);
        LetThemFight();
        Until("the battle's end", Screens.IsOpened<UIBattleResult>);
        Until("the victory", static () => Stands<UIVictory>() && Screens.Get<UIVictory>()!.showResultButton.SceneObject.ActiveInHierarchy);
        Run(1);
        var victory = Screens.Get<UIVictory>()!;
        Press(victory.showResultButton);
        SeeResults(victory);
        Wait<UIStageSelect>("back to the stages", 2, () => Press(victory.confirmButton));
        Wait<UILobby>("back to the lobby", 0.3, static () => Screens.ToLobby(null));
    }

    private void TapTitle()
    {
        var middle = new Vector2(Screen.Width, Screen.Height) / 2;
        Input.Report(0, TouchPhase.Began, middle);
        window.Step();
        Input.Report(0, TouchPhase.Ended, middle);
    }

    private void Wait<T>(string what, double goal, Action tap) where T : UIBase
    {
        Wait(what, goal, IsComplete<T>, tap);
        Until(what, Stands<T>);
        Look();
    }

    /// <summary>A player taps again when he has seen what is there. The game uses that time to load what comes next.</summary>
    private void Look()
    {
        for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalSeconds < Glance && window.Step();)
        {
        }
    }

    private Stopwatch Wait(string what, double goal, Func<bool> isThere, Action tap)
    {
        var watch = Stopwatch.StartNew();
        tap();
        Wait(what, goal, isThere, watch);
        return watch;
    }

    /// <summary>Since an earlier tap.</summary>
    private void Wait(string what, double goal, Func<bool> isThere, Stopwatch watch)
    {
        while (!isThere())
            if (!window.Step() || watch.Elapsed.TotalSeconds > LongestWait)
                throw new TimeoutException($"{what} did not come.");
        // Complete is what has been drawn, too.
        window.Step();
        Console.WriteLine(FormattableString.Invariant($"{what}: {watch.Elapsed.TotalSeconds:0.00} s (wanted: {goal} s)"));
    }

    private static bool IsComplete<T>() where T : UIBase => IsShown<T>() && !AssetLoader.IsBusy;

    private static bool IsShown<T>() where T : UIBase =>
        Screens.IsOpened<T>() && Screens.Get<T>() is { SceneObject.ActiveInHierarchy: true } && !Screens.IsOpened<UILoading>();
}
