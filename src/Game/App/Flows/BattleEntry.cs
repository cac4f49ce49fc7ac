using System.Collections;

namespace Zorv.App;

/// <summary>From the screens of a mode into its battle, once the server has let the player in.</summary>
public static class BattleEntry
{
    /// <summary>Modes whose battles come with a later version.</summary>
    public static void Start() => UIManager.Instance.OpenPopupForUnderConstruction();

    /// <summary>Behind the loading screen: leaves the screens from which it was entered, sets the battle up, and begins it.</summary>
    public static void Start(Func<BattleSetting> setUp, params string[] leave) => Start(setUp, null, leave);

    public static void Start(Func<BattleSetting> setUp, Action? begun, params string[] leave) =>
        TaskManager.Instance.StartRoutine(CoStart(setUp, begun, leave));

    private static IEnumerator CoStart(Func<BattleSetting> setUp, Action? begun, string[] leave)
    {
        using var hold = InputProtecter.Hold(InputLayer.FadeInOrOut);
        yield return TaskManager.Instance.StartRoutine(UIManager.Instance.CoOpenLoadingUIWithFadeOut(null, null));
        foreach (var screen in leave)
            UIManager.Instance.Close(screen);
        if (TrySetUp(setUp) is BattleSetting setting)
            TaskManager.Instance.GetOrAddTask<ZorvBattleTask>().StartGame(setting, begun);
        else
            BattleExit.ToLobby(Tell);
    }

    /// <summary>Asked before the server takes the fee. The player is told, and stays where he is.</summary>
    public static bool CanBegin(Func<BattleSetting> setUp)
    {
        if (TrySetUp(setUp) != null)
            return true;
        Tell();
        return false;
    }

    private static void Tell() =>
        UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("Battle_CannotBegin", null));

    /// <summary>None for a stage that the tables don't know any more, or a team without anybody left.</summary>
    private static BattleSetting? TrySetUp(Func<BattleSetting> setUp)
    {
        try
        {
            var setting = setUp();
            if (setting is { BattleDurationInFrame: > 0, LeftTeam.Starters.Count: > 0 })
                return setting;
            Log.Error($"The battle of stage {setting.StageId} has no time, or nobody who fights it.");
        }
        catch (Exception error)
        {
            Log.Error("A battle can't be set up", error);
        }
        return null;
    }
}
