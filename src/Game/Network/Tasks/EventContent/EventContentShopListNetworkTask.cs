/*
 * Fetches the shops of an event for the given categories. Nothing is kept in the account, so
 * screens take the list from the message. A null CategoryList is passed on as it is.
 */
namespace Zorv.Network;

public sealed class EventContentShopListResponseMessage(EventContentShopListResponse response)
    : AnswerMessage<EventContentShopListResponse>(WebAPIErrorCode.None, response);

public sealed class EventContentShopListNetworkTask : SessionTask<EventContentShopListRequest, EventContentShopListResponse>
{
    public long EventContentId { get; set; }

    public List<ShopCategoryType>? CategoryList { get; set; }

    protected override EventContentShopListRequest BuildRequest() => new() { EventContentId = EventContentId, CategoryList = CategoryList };

    protected override BaseMessage Done(EventContentShopListResponse answer) => new EventContentShopListResponseMessage(answer);
}
