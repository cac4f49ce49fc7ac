using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>From a dungeon's lobby into its battle and back, and a race against time until it pays.</summary>
[Collection(World.Collection)]
public sealed class DungeonRoadTests : PlayerAtHome
{
    private const long Lesson = 35001;

    /// <summary>Far enough for every dungeon, and with tickets.</summary>
    private static void Prepare(ServerCall call)
    {
        call.Change(Books.Stages).Histories.AddRange(DataManager.Need<CampaignData>().GetAllStage().Select(stage => new CampaignStageHistoryDB
        {
            AccountServerId = call.Account, StageUniqueId = stage.Id, Star1Flag = true, ClearTurnRecord = 1, FirstClearRewardReceive = call.Now,
        }));
        call.Ledger.Give([new ParcelInfo(ParcelType.AccountExp, 0, 2500)]);
        call.Ledger.Give([new ParcelInfo(ParcelType.Currency, (long)CurrencyTypes.SchoolDungeonTotalTicket, 2), new ParcelInfo(ParcelType.Currency, (long)CurrencyTypes.TimeAttackDungeonTicket, 1)]);
    }

    [Fact]
    public void A_lesson_is_chosen_fought_and_noted()
    {
        GoHome(Prepare);
        UIManager.Instance.OpenAsync<UISchoolDungeonLobby>();
        Await(Stands<UISchoolDungeonLobby>);
        The<UISchoolDungeonLobby>().locationUnits[0].button.Tap();
        Await(Stands<UISchoolDungeonStageSelect>);
        var rows = The<UISchoolDungeonStageSelect>().GetComponentsInChildren<UIWeekDungeonStageUnit>();
        Assert.Equal([true, false, false], rows.Select(static row => row.able.ActiveSelf));
        Await(static () => UIManager.CanInputLayer.CanInput);
        rows[0].enterButton.Tap();
        Await(Stands<UIWeekDungeonEnterPopup>);
        Assert.Equal(0, The<UIWeekDungeonEnterPopup>().stageSweep.SweepCount);
        The<UIWeekDungeonEnterPopup>().Tap("enterButton");
        FillTeamAndStart();
        Await(Stands<UIVictory>, 150);
        Await(static () => TaskManager.Instance.GetOrAddTask<SchoolDungeonTask>().HasHistoryDB(Lesson));
        Assert.True(TaskManager.Instance.GetOrAddTask<SchoolDungeonTask>().IsStageOpen(Lesson + 1));
    }

    [Fact]
    public void A_race_is_opened_and_pays_when_it_is_given_up()
    {
        GoHome(Prepare);
        var state = ZorvAccount.Instance.TimeAttackObject;
        UIManager.Instance.OpenAsync<UITimeAttackLobby>();
        Await(Stands<UITimeAttackLobby>);
        The<UITimeAttackLobby>().Tap("createButton");
        Answer();
        Await(() => state.AnyPlayableRoom && Stands<UITimeAttackLobby>() && The<UITimeAttackLobby>().openedRoot.ActiveSelf);
        Assert.Equal(0, ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.TimeAttackDungeonTicket));
        The<UITimeAttackLobby>().GetComponentsInChildren<UITimeAttack_DifficultyListItem>()[0].enterButton.button!.Tap();
        FillTeamAndStart();
        Await(Stands<UIVictory>, 150);
        UIManager.Instance.ToLobby(null);
        Await(Stands<UILobby>, 60);
        UIManager.Instance.OpenAsync<UITimeAttackLobby>();
        Await(Stands<UITimeAttackLobby>);
        Assert.Equal(1, state.GetPlayableRoom()!.PlayCount);
        The<UITimeAttackLobby>().Tap("giveupButton");
        Answer();
        Await(Stands<UIPopup_TimeAttackResult>);
        Assert.NotEmpty(The<UIPopup_TimeAttackResult>().rewards);
        Assert.False(state.AnyRoomOpened);
    }

    private void Answer()
    {
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OkButton.Tap();
        Await(static () => !UIManager.Instance.IsOpened<UIPopup_System>());
    }

    /// <summary>Each dungeon has teams of its own, which are empty at first.</summary>
    private void FillTeamAndStart()
    {
        Await(static () => Stands<UIFormation>() && IsReady());
        The<UIFormation>().UIEchelonInfo.Tap("EditButton");
        Await(Stands<UIPopup_Formation_CharEdit>);
        The<UIPopup_Formation_CharEdit>().Tap("AutoTeamSettingButton");
        The<UIPopup_Formation_CharEdit>().Tap("OkButton");
        Await(static () => !UIManager.Instance.IsOpened<UIPopup_Formation_CharEdit>() && IsReady());
        The<UIFormation>().Tap("ActionButton");
    }

    private static bool IsReady() => The<UIFormation>().UIEchelonInfo is { Init: true, SavesRunning: 0 } && UIManager.CanInputLayer.CanInput;
}
