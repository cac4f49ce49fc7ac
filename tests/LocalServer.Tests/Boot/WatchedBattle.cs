/*
 * Sets up a battle scene without window or server for the test classes that derive from it. The
 * constructor prepares the world, the assets and the tables, which must be there before Load
 * starts a stage; Begin calls Load, adds a recorder and waits until the fight is on. Await runs
 * the world until a condition holds and fails the test otherwise. Task and Scene look up the
 * current battle through the shared TaskManager on each use.
 */
using Zorv.ContentBuilder;
using World = Zorv.Engine.Testing.World;

namespace Zorv.LocalServer.Tests;

/// <summary>A battle on screen, without a window and without a server: what a player sees and does in it.</summary>
public abstract class WatchedBattle : IDisposable
{
    private protected readonly World world = new();
    private protected readonly Commander player;

    protected WatchedBattle()
    {
        player = new Commander(world);
        world.WorksAlone = static () => Scene is BattleSceneHandler fight && fight != null
            && fight.BattleState == BattleSceneState.InBattle;
        Screen.Resize(1280, 720);
        Folders.BuiltIn = SampleWorld.Built.BuiltIn;
        AssetLoader.Source = BuiltContent.First;
        SampleBattle.LoadTables();
        Entry.Register();
        UIManager.CanInputLayer.ForceTouchOn();
    }

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        world.Dispose();
    }

    private protected static ZorvBattleTask Task => TaskManager.Instance.GetTask<ZorvBattleTask>()!;

    private protected static BattleSceneHandler Scene => Task.Handler!;

    /// <summary>
    /// The message is put together after the wait even when it succeeded, so Task must exist by
    /// then.
    /// </summary>
    private protected void Await(Func<bool> condition, float seconds = 60) =>
        Assert.True(world.Until(condition, seconds),
            $"{(Task.Battle is Battle battle ? $"frame {battle.CurrentFrame}, {Scene.BattleState}" : "no battle")}\n{string.Join("\n", world.Lines.TakeLast(12))}");

    /// <summary>Answers with the recording, which begins before the first frame.</summary>
    private protected BattleRecorder Begin(string stage, string[] team, int level = 0, bool isAuto = false, Action<Battle>? prepare = null,
        Action<BattleSetting>? change = null)
    {
        Load(stage, team, level, isAuto, change: change);
        // Changes made here come before the recorder and the first frame, so a replay has to be
        // prepared in the same way.
        prepare?.Invoke(Scene.Battle!);
        var recorder = Scene.LogicComponent.Recorder = new BattleRecorder(Scene.Battle!, Scene.LogicComponent.Input!, 0);
        Await(static () => Scene.BattleState == BattleSceneState.InBattle);
        return recorder;
    }

    private protected void Load(string stage, string[] team, int level = 0, bool isAuto = false, BattleTypes type = BattleTypes.None,
        Action<BattleSetting>? change = null)
    {
        Scenes.Load("Battle", () =>
        {
            ScreenShots.Begin();
            DeviceSaveDataRepository.Instance.Initialize();
            ClientSaveDataRepository.Instance.Initialize();
            TaskManager.Instance.Initialize();
            TaskManager.Instance.GetTask<TutorialTask>()!.SetSkipTutorialIds();
            var setting = SampleBattle.Create(stage, 3, team, level, type)!;
            change?.Invoke(setting);
            // This comes after change, which may have altered the battle type that is the key
            // here.
            ClientSaveDataRepository.Instance.Get<AutoSkillUse>().SetAutoUseSkill(setting.BattleType, isAuto);
            Task.StartGame(setting);
        }, SceneMode.Single);
        // Returns as soon as a battle exists, before the fight, which leaves the caller time to
        // alter the stage.
        Await(static () => TaskManager.IsAlive && Task?.Battle != null);
    }
}
