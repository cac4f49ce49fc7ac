/*
 * Lists raid rooms by sort option, difficulty and boss group. A boss group left unset is sent as
 * null, and the other two are sent with their default values. The message carries the answer or
 * the error.
 */
namespace Zorv.Network;

public sealed class RaidListResponseMessage(WebAPIErrorCode error, RaidListResponse? response)
    : AnswerMessage<RaidListResponse>(error, response);

public sealed class RaidListNetworkTask : SessionTask<RaidListRequest, RaidListResponse>
{
    public RaidRoomSortOption RaidRoomSortOption { get; set; }

    public Difficulty RaidDifficulty { get; set; }

    public string? RaidBossGroup { get; set; }

    protected override RaidListRequest BuildRequest() =>
        new() { RaidRoomSortOption = RaidRoomSortOption, RaidDifficulty = RaidDifficulty, RaidBossGroup = RaidBossGroup };

    protected override BaseMessage Ended(WebAPIErrorCode error, RaidListResponse? answer) => new RaidListResponseMessage(error, answer);
}
