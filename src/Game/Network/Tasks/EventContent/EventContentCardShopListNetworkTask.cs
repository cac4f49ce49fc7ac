/*
 * Loads the cards of an event's card shop and its reward history. Apply gives them straight to the
 * open screen, and Done also publishes the answer as a message.
 */
namespace Zorv.Network;

public sealed class EventContentCardShopListResponseMessage(EventContentCardShopListResponse response)
    : AnswerMessage<EventContentCardShopListResponse>(WebAPIErrorCode.None, response);

/// <summary>Cards lie face down; the player turns them over for a price.</summary>
public sealed class EventContentCardShopListNetworkTask : SessionTask<EventContentCardShopListRequest, EventContentCardShopListResponse>
{
    public long EventContentId { get; set; }

    protected override EventContentCardShopListRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(EventContentCardShopListResponse answer)
    {
        // The cards are not put into the account here, so with the screen closed only the message
        // carries them.
        if (UIManager.Instance.GetOpened<UIEventCardShop>() is not UIEventCardShop screen)
            return;
        screen.SetCardShopElementList(answer.CardShopElementDBs);
        screen.SetRewardHistoryInfo(answer.RewardHistory);
    }

    protected override BaseMessage Done(EventContentCardShopListResponse answer) => new EventContentCardShopListResponseMessage(answer);
}
