/*
 * Adds the arena's rules to the formation screen. InitArenaOffense prepares it for an opponent,
 * ShowArenaParts shows the timer and the skip toggle on opening, and Act asks MustRest before
 * starting; an enter time of DateTime.MaxValue counts as no rest.
 */
namespace Zorv.Screens;

/// <summary>Before a fight in the arena, for which there is little time.</summary>
public sealed partial class UIFormation
{
    private static ArenaObject Arena => Account.ArenaObject;

    /// <summary>The team rests for a while after each fight.</summary>
    private bool MustRest => FromUI == From.ArenaOffense && Arena.BattleEnterActiveTime != DateTime.MaxValue
        && Arena.BattleEnterActiveTime > ServerClock.Now;

    public void InitArenaOffense(ArenaUserDB opponentUserDB, Action<EchelonType, int> action, StageTopography stageTopography)
    {
        Init(From.ArenaOffense, -1, action, stageTopography, null, -1, false);
        // Set after Init, which resets the opponent to null.
        UIEchelonInfo.OpponentUserDB = opponentUserDB;
    }

    private void CreateArenaParts() => ArenaSkipToggle?.OnChanged += static (_, value) =>
    {
        var option = ClientSaveDataRepository.Instance.Get<ClientOption>();
        var chosen = value ? ToggleValue.On : ToggleValue.Off;
        // Showing the screen sets the toggle from the saved option; the comparison keeps such an
        // equal value from being written again.
        if (option.ArenaBattleSkip == chosen)
            return;
        option.ArenaBattleSkip = chosen;
        option.Save();
    };

    private void ShowArenaParts()
    {
        var isShown = FromUI == From.ArenaOffense;
        Utility.SetActive(refreshTimer, isShown);
        Utility.SetActive(ArenaSkipToggle, isShown);
        if (isShown)
            ArenaSkipToggle?.Value = ClientSaveDataRepository.Instance.Get<ClientOption>().ArenaBattleSkip == ToggleValue.On;
    }

    /// <summary>
    /// Both ways lead to Leave. While the battle can still be entered the player may cancel,
    /// afterwards there is only a message.
    /// </summary>
    private void AskToLeaveArena()
    {
        if (Arena.OpponentRefresher.CanEnterBattle)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancelWithKey("Arena_EcholenSetting_Exit", Leave, null));
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey("ArenaEchelonSettingTimeOver", Leave));
    }
}
