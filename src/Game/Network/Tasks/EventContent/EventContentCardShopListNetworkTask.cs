namespace Zorv.Network;

public sealed class EventContentCardShopListResponseMessage(EventContentCardShopListResponse response)
    : AnswerMessage<EventContentCardShopListResponse>(WebAPIErrorCode.None, response);

/// <summary>Cards lie face down; the player turns them over for a price.</summary>
public sealed class EventContentCardShopListNetworkTask : SessionTask<EventContentCardShopListRequest, EventContentCardShopListResponse>
{
    private const string Screen = "UIEventCardShop";

    public long EventContentId { get; set; }

    protected override EventContentCardShopListRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(EventContentCardShopListResponse answer)
    {
        if (!UIManager.Instance.IsOpened(Screen))
            return;
        dynamic screen = UIManager.Instance.Get(Screen)!;
        screen.cardShopElementList = answer.CardShopElementDBs;
        screen.SetRewardHistoryInfo(answer.RewardHistory);
    }

    protected override BaseMessage Done(EventContentCardShopListResponse answer) => new EventContentCardShopListResponseMessage(answer);
}
