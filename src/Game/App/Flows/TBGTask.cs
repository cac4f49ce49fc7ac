namespace Zorv.App;

/// <summary>What a choice on the board has led to, for the popup to tell: an answer brings only the new state.</summary>
/// <param name="Before">The encounter as it was when the player chose.</param>
public sealed record TBGOutcome(TBGEncounterDB Before, int SelectedIndex, IReadOnlyList<int> Dices, TBGDiceRollResult? Result,
    long? ItemId, int? ItemSlot, IReadOnlyList<ParcelInfo> Rewards, bool IsEnemyGone);

/// <summary>
/// Leads the player over the board of the dice journey. The server owns the board: each request asks for one deed, each answer brings the
/// new state, and the screen is told.
/// </summary>
public sealed class TBGTask : ITask
{
    public enum TBGState
    {
        Move = 0,
        Dead = 1,
        Encounter = 2,
    }

    public Action? OnRefreshState;
    public Action? OnClearThema;

    public static TBGTask? ActivatedTask { get; private set; }

    public TBGState State { get; private set; }

    public long EventContentId { get; set; }

    /// <summary>What the last choice has led to, until the popup has told it.</summary>
    public TBGOutcome? Outcome { get; set; }

    public bool CanMove => State == TBGState.Move;

    public static TBGBoardSaveDB SaveDB => ZorvAccount.Instance.TBGObject.SaveDB;

    public TBGSeasonInfo? SeasonInfo =>
        DataManager.Need<MiniGameTableBoardData>().TryGetSeasonInfo(EventContentId, out var season) ? season : null;

    public TBGThemaInfo? ThemaInfo => DataManager.Need<MiniGameTableBoardData>()
        .TryGetThemaInfo(EventContentId, SaveDB.ThemaIndex, SaveDB.CurrentThemaMapType, out var thema) ? thema : null;

    public void Initialize() => ActivatedTask = this;

    public void Release()
    {
        OnRefreshState = null;
        EventContentId = 0;
        Outcome = null;
    }

    public CommonNetworkTask RequestSync(Action? onFinished) =>
        Ask<MiniGameTableBoardSyncRequest, MiniGameTableBoardSyncResponse>(new() { EventContentId = EventContentId }, answer =>
        {
            ZorvAccount.Instance.TBGObject.SyncSaveDB(answer.SaveDB!);
            RefreshState();
            onFinished?.Invoke();
        });

    private CommonNetworkTask Ask<TRequest, TAnswer>(TRequest request, Action<TAnswer> onResponse, Action<TaskState>? callback = null)
        where TRequest : RequestPacket where TAnswer : ResponsePacket
    {
        var task = NetworkTaskManager.RequestCommon(request, onResponse, callback);
        task.CustomWebAPIErrorAction.Add(error => CatchUp(error.ErrorCode));
        return task;
    }

    /// <summary>
    /// The board may have gone on without the client, whose answer was lost: then it is asked for anew, and the player sees where her team
    /// stands. True when nothing else has to be said.
    /// </summary>
    private bool CatchUp(WebAPIErrorCode refusal)
    {
        switch (refusal)
        {
            case WebAPIErrorCode.MiniGameTableBoardInvalidSeason:
                // Whatever she taps next, this journey is over.
                NetworkHost.ShowNotice(new Notice(ScreenLooks.Localize("TBG_Over")) { Ok = NetworkHost.ToLobby });
                return true;
            case WebAPIErrorCode.MiniGameTableBoardPlayerCannotMove or WebAPIErrorCode.MiniGameTableBoardNoActiveEncounter
                or WebAPIErrorCode.MiniGameTableBoardInvalidEncounterRequest or WebAPIErrorCode.MiniGameTableBoardItemNotExist
                or WebAPIErrorCode.MiniGameTableBoardInvalidClearThemaRequest
                or WebAPIErrorCode.MiniGameTableBoardInvalidResurrectRequest:
                var shown = (SaveDB.Round, SaveDB.ThemaIndex, SaveDB.CurrentThemaMapType);
                RequestSync(() =>
                {
                    if (shown != (SaveDB.Round, SaveDB.ThemaIndex, SaveDB.CurrentThemaMapType))
                        ClearThema();
                });
                return true;
            default:
                return false;
        }
    }

    /// <summary>
    /// The answer doesn't name the map. After a portal the whole board is asked for, and the screen begins anew on the other one.
    /// </summary>
    public void RequestMove(List<HexLocation> steps)
    {
        var isPortal = SaveDB.CurrentMap?.TryActiveGetInteractableObjectFromTile(steps[^1], out var found) == true
            && found.InteractionType == TBGObjectInteractionType.Portal;
        Ask<MiniGameTableBoardMoveRequest, MiniGameTableBoardMoveResponse>(
            new() { EventContentId = EventContentId, Steps = steps }, answer =>
            {
                Apply(answer, answer.ParcelResultDB);
                if (isPortal)
                {
                    RequestSync(ClearThema);
                    return;
                }
                SaveDB.SyncMove(answer.PlayerDB!, answer.EncounterDB);
                RefreshState();
            });
    }

    public void RequestEncounterInput(int selectedIndex, Action<TaskState>? callback = null)
    {
        if (SaveDB.Encounter is not TBGEncounterDB encounter)
            return;
        Ask<MiniGameTableBoardEncounterInputRequest, MiniGameTableBoardEncounterInputResponse>(new()
        {
            EventContentId = EventContentId,
            ObjectServerId = encounter.InvokerServerId,
            EncounterStage = encounter.EncounterStageCode,
            SelectedIndex = selectedIndex,
        }, answer =>
        {
            Apply(answer, answer.ParcelResultDB);
            ZorvAccount.Instance.TBGObject.SyncSaveDB(answer.SaveDB!);
            SaveDB.Encounter = answer.EncounterDB;
            Outcome = new(encounter, selectedIndex, answer.PlayerDiceResult ?? [], answer.PlayerDicePlayResult,
                answer.EncounterRewardItemId, answer.EncounterRewardItemSlot, UIService.ParcelResultDBToParcelInfos(answer.ParcelResultDB),
                SaveDB.CurrentMap?.Objects.GetValueOrDefault(encounter.InvokerServerId)?.Activated != true);
            RefreshState();
        }, callback);
    }

    public void RequestClearThema() =>
        Ask<MiniGameTableBoardClearThemaRequest, MiniGameTableBoardClearThemaResponse>(
            new() { EventContentId = EventContentId }, answer =>
            {
                Apply(answer, answer.ParcelResultDB);
                ZorvAccount.Instance.TBGObject.SyncSaveDB(answer.SaveDB!);
                ClearThema();
            });

    public void RequestUseItem(int itemSlotIndex, long usedItemId) =>
        Ask<MiniGameTableBoardUseItemRequest, MiniGameTableBoardUseItemResponse>(
            new() { EventContentId = EventContentId, ItemSlotIndex = itemSlotIndex, UsedItemId = usedItemId },
            answer => ReplacePlayer(answer.PlayerDB));

    public void RequestRessurrect() =>
        Ask<MiniGameTableBoardResurrectRequest, MiniGameTableBoardResurrectResponse>(
            new() { EventContentId = EventContentId }, answer =>
            {
                Apply(answer, answer.ParcelResultDB);
                ReplacePlayer(answer.PlayerDB);
            });

    public void RefreshState()
    {
        if (SaveDB.Encounter is { EncounterState: not TBGEncounterState.Disposing })
            State = TBGState.Encounter;
        else
            State = SaveDB.Player.IsDead ? TBGState.Dead : TBGState.Move;
        OnRefreshState?.Invoke();
    }

    public void ClearThema() => OnClearThema?.Invoke();

    // The player also arrives alone, and asks the board for its rules.
    private void ReplacePlayer(TBGPlayerDB? player)
    {
        SaveDB.Player = player!;
        SaveDB.ResolveSaveDB();
        RefreshState();
    }

    private static void Apply(ResponsePacket answer, ParcelResultDB? result) =>
        ZorvAccount.Instance.SyncParcelResultDB(answer.SessionKey, answer.Protocol, result, false, null, true);
}
