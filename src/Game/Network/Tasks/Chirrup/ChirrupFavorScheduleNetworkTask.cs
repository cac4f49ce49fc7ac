/*
 * Reports a meeting with a student, then updates her favour, the chat history and the lobby
 * picture. The favour changes and rewards are kept in ChirrupInfo.
 */
namespace Zorv.Network;

/// <summary>Meets a student that has asked for it.</summary>
public sealed class ChirrupFavorScheduleNetworkTask : SessionTask<ChirrupFavorScheduleRequest, ChirrupFavorScheduleResponse>
{
    public long SelectedScheduleId { get; set; }

    /// <summary>The scene that was played.</summary>
    public long SelectedScenarioId { get; set; }

    protected override ChirrupFavorScheduleRequest BuildRequest() => new() { ScheduleId = SelectedScheduleId };

    protected override void Release() => UIManager.Instance.Close<UIAcademyMessanger>();

    protected override void Apply(ChirrupFavorScheduleResponse answer)
    {
        // Taken before SyncParcels writes the answer's students into the account, while their old
        // ranks are still there.
        var changes = FavorRanks.Changed(answer.ParcelResultDB?.CharacterDBs);
        var rewards = UIService.ParcelResultDBToParcelInfos(answer.ParcelResultDB);
        SyncParcels(answer, answer.ParcelResultDB);
        Account.ChirrupInfo.SyncFavorRecords(answer.FavorScheduleRecords);
        UIManager.Instance.Get<UIAcademyMessanger>()?.HideFavorScheduleButton(SelectedScheduleId);
        var studentId = DataManager.Need<AcademyData>().FindFavorScheduleData(SelectedScheduleId)?.CharacterId ?? 0;
        // The schedule names the student by table id, while the chat is kept by server id, so the
        // owned student is looked up first.
        if (Account.CharacterInventory.All.FirstOrDefault(owned => owned.UniqueId == studentId) is CharacterObject student)
        {
            Account.ChirrupInfo.BuildHistories(student.ServerId, true);
            Account.ChirrupInfo.Arrive(student.ServerId, ChirrupDBService.OfMeeting(SelectedScheduleId));
        }
        // ShowMemory runs only when the answer brings a memory lobby.
        Account.ChirrupInfo.CacheAttendResult(changes, rewards,
            answer.ParcelResultDB?.MemoryLobbyDBs is { Count: > 0 } && ShowMemory(studentId));
    }

    /// <summary>A student in the lobby shows the new memory from now on. True when the lobby shows her right now.</summary>
    private static bool ShowMemory(long studentId)
    {
        if (UIManager.IsBuilt(nameof(UILobby)))
            UIManager.Instance.GetAsync<UILobby>(static lobby => lobby?.SetSpineButtons());
        var lobby = ClientSaveDataRepository.Instance.Get<LobbyCharacterSelectData>();
        // Leaves when the student is not in the lobby list or has no flag. With ids 10, 20, 30,
        // student 20 gives 1, and a single flag is then too few.
        if (lobby?.CharacterIds?.IndexOf(studentId) is not (>= 0 and var at) || at >= lobby.IsMemorials?.Count)
            return false;
        lobby.IsMemorials![at] = true;
        ClientSaveDataRepository.Instance.Save(lobby);
        return at == lobby.CurrCharacterIndex;
    }
}
