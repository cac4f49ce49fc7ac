namespace Zorv.Ui;

/// <summary>Opens a screen by its name. Some need fresh state from the server first.</summary>
public sealed class ByNameUIOpener(string uiName) : UIOpenerBase(0)
{
    public string UIName { get; } = uiName;

    private static bool HasSession => ZorvAccount.Instance.AccountInfo.SessionKey != null;

    public override void OpenUI()
    {
        var hadSession = HasSession;
        switch (UIName)
        {
            // These show what the account has when the server can't be asked.
            case nameof(UIAcademyLobby):
                NetworkTaskManager.Send<AcademyGetInfoNetworkTask>(done: _ => OpenAnyway());
                break;
            case nameof(UICafe):
                NetworkTaskManager.Send(new CafeGetInfoNetworkTask(), _ => OpenAnyway());
                break;
            case nameof(UIArena):
                UIWork.OnClickArena();
                break;
            case nameof(UITimeAttackLobby):
                UIManager.Instance.StartRoutine(ZorvAccount.Instance.TimeAttackObject.Co_EnterTimeAttackDungeonLobby());
                break;
            case nameof(UISchoolDungeonLobby):
                UIManager.Instance.StartRoutine(UIWork.co_EnterSchoolDungeonLobby());
                break;
            case nameof(UIEventLobby):
                EventLobbyUIOpener.OpenRunning();
                break;
            case nameof(UIClanLobby):
                // The club, or a list of clubs to choose from.
                ClanInfoObject.RequestClanLobby();
                break;
            case nameof(UICraftDurationList):
                NetworkTaskManager.Send(new CraftInfoListNetworkTask(), static task => OpenCraft(task.Response as CraftInfoListResponse));
                break;
            case nameof(UILobby):
                UIManager.Instance.ToLobby(null);
                break;
            case nameof(UIPopup_MenuCollection):
                UIManager.Instance.ToLobby(_ => Open());
                break;
            case nameof(UIGacha):
                UIManager.Instance.OpenAsync<UIGacha>(static screen => screen.Init(0));
                break;
            default:
                Open();
                break;
        }

        // A logout ends the call, too: the screen would then come over the title.
        void OpenAnyway()
        {
            if (HasSession == hadSession)
                Open();
        }
    }

    private void Open() => UIManager.Instance.OpenAsync(UIName);

    /// <summary>The slot that waits for a choice goes before the list of all.</summary>
    private static void OpenCraft(CraftInfoListResponse? answer)
    {
        if (answer == null)
            return;
        if (answer.CraftInfos?.Find(static slot => slot.GetState(Now) == CraftState.NodeSelecting) is not CraftInfoDB waiting)
        {
            UIManager.Instance.OpenAsync<UICraftDurationList>(static screen => screen.targetTab = UICraftDurationList.NORMAL_CRAFT);
            return;
        }
        UIManager.Instance.RemoveUI<UICraftDuration>(true);
        UIManager.Instance.OpenAsync<UICraftDuration>(screen => screen.Init(waiting, waiting.SlotSequence));
    }
}
