namespace Zorv.Network;

public sealed class TSSLevelUpResponseMessage(WebAPIErrorCode error, CharacterExpGrowthResponse? response)
    : AnswerMessage<CharacterExpGrowthResponse>(error, response);

/// <summary>A support unit grows by the call for students; its id tells the server what it is.</summary>
public sealed class TSSExpNetworkTask : SessionTask<CharacterExpGrowthRequest, CharacterExpGrowthResponse>
{
    public long TargetCharacterId { get; set; }

    public Dictionary<long, long> ConsumedItemDBIdAndCount { get; set; } = [];

    protected override CharacterExpGrowthRequest BuildRequest() => new()
    {
        TargetCharacterServerId = TargetCharacterId,
        ConsumeRequestDB = new() { ConsumeServerIdAndCounts = new(ConsumedItemDBIdAndCount) },
    };

    protected override void Apply(CharacterExpGrowthResponse answer)
    {
        Account.TSSInventory.Sync(answer.CharacterDB);
        Account.ItemInventory.Sync(answer.ConsumeResultDB);
        Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, CharacterExpGrowthResponse? answer) =>
        new TSSLevelUpResponseMessage(error, answer);
}
