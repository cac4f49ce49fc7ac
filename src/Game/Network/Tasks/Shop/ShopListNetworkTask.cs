namespace Zorv.Network;

public sealed class ShopListResponseMessage(ShopListResponse response, List<ShopCategoryType>? category)
    : AnswerMessage<ShopListResponse>(WebAPIErrorCode.None, response)
{
    public List<ShopCategoryType>? Category { get; } = category;
}

public sealed class ShopListNetworkTask : SessionTask<ShopListRequest, ShopListResponse>
{
    public List<ShopCategoryType>? Category { get; set; }

    protected override ShopListRequest BuildRequest() => new() { CategoryList = Category };

    protected override BaseMessage Done(ShopListResponse answer) => new ShopListResponseMessage(answer, Category);
}
