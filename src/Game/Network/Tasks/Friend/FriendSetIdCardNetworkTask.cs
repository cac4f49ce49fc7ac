/*
 * Saves an edited card, keeps it locally, and asks for the server's card in Release.
 */
namespace Zorv.Network;

public sealed class FriendSetIdCardNetworkTask : SessionTask<FriendSetIdCardRequest, FriendSetIdCardResponse>
{
    /// <summary>The card as it shall be.</summary>
    public FriendIdCardDB? CardDB { get; set; }

    /// <summary>
    /// CardDB must be set before the task runs, as a null card throws here.
    /// </summary>
    protected override FriendSetIdCardRequest BuildRequest() => new()
    {
        Comment = CardDB!.Comment,
        RepresentCharacterUniqueId = CardDB.RepresentCharacterUniqueId,
        SearchPermission = CardDB.SearchPermission,
        AutoAcceptFriendRequest = CardDB.AutoAcceptFriendRequest,
        ShowAccountLevel = CardDB.ShowAccountLevel,
        ShowFriendCode = CardDB.ShowFriendCode,
        ShowRaidRanking = CardDB.ShowRaidRanking,
        ShowArenaRanking = CardDB.ShowArenaRanking,
        BackgroundId = CardDB.CardBackgroundId,
    };

    /// <summary>
    /// The answer is not read; the card that was sent becomes the player's own.
    /// </summary>
    protected override void Apply(FriendSetIdCardResponse answer) => Account.FriendInfoObject.SyncMyCard(CardDB);

    /// <summary>Screens show the card as the server has it.</summary>
    protected override void Release() => NetworkTaskManager.Send<FriendGetIdCardNetworkTask>();

    /// <summary>
    /// The same message as after fetching the card, so one listener serves both.
    /// </summary>
    protected override BaseMessage Done(FriendSetIdCardResponse answer) => new FriendGetIdCardResponseMessage();
}
