/*
 * Asks for confirmation before a race room is created, either for practice or for a ticket.
 * SetData must run before the player confirms, since it stores the choice that OnClickConfirm
 * sends.
 */
namespace Zorv.Screens;

/// <summary>Asks before a room is opened. Practice takes no ticket and pays nothing.</summary>
public sealed class UIPopup_TimeAttackCreateCheck : UIBase
{
    [Bind] public UIAdmissionDisplay admissionDisplay = null!;
    [Bind] public ZorvButton confirmButton = null!;
    [Bind] public Label dungeonLabel = null!, messageLabel = null!;

    private bool isPractice;

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmButton.onClick.Add(OnClickConfirm);
    }

    public void SetData(bool practice, long dungeonId)
    {
        isPractice = practice;
        admissionDisplay.SetTicket(1, TimeAttackDungeonData.EnterParcelInfo, TimeAttackDungeonData.EnterParcelInfo.Amount);
        // The ticket is filled in either way; practice only hides it.
        admissionDisplay.SceneObject.SetActive(!practice);
        messageLabel.Text = ScreenLooks.Localize(practice ? "UI_TimeAttackDungeon_SimulatorEnterCheck" : "UI_TimeAttackDungeon_EnterCheck");
        // An id without a dungeon row leaves the name blank.
        dungeonLabel.Text = DataManager.Need<TimeAttackDungeonData>().TryGetTimeAttackDungeonExcel(dungeonId, out var dungeon)
            ? DataManager.Need<LocalizeEtcData>().GetName(dungeon.LocalizeEtcKey) : "";
    }

    private void OnClickConfirm()
    {
        // The popup closes right after sending and does not wait here for the answer.
        NetworkTaskManager.Send(new TimeAttackDungeonCreateBattleNetworkTask { IsPractice = isPractice });
        OnBack();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SetData(false, 1);
    }
}
