/*
 * Creates a raid battle on the account's raid object, with the difficulty and openness set by the
 * caller. The message returns the echelon number together with the answer or the error.
 */
namespace Zorv.Network;

public sealed class RaidCreateBattleResponseMessage(WebAPIErrorCode error, AnyRaidRoomResponse? response, int echelonNumber)
    : AnyRaidRoomMessage(error, response, echelonNumber);

public sealed class RaidCreateBattleNetworkTask()
    : AnyRaidCreateBattleTask<RaidCreateBattleRequest, RaidCreateBattleResponse>(Account.RaidObject)
{
    public Difficulty Difficulty { get; set; }

    public bool IsPublic { get; set; }

    protected override RaidCreateBattleRequest BuildRequest()
    {
        // The base request comes first; replacing it with a new one would lose what the base fills
        // in.
        var request = base.BuildRequest();
        request.Difficulty = Difficulty;
        request.IsPublic = IsPublic;
        return request;
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, RaidCreateBattleResponse? answer) =>
        new RaidCreateBattleResponseMessage(error, answer, EchelonNumber);
}
