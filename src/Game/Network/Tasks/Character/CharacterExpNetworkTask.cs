/*
 * Spends items to give a student experience. Apply updates the three things the answer changes:
 * the student, the consumed items and the currency. The message passes on the error code and the
 * raw answer.
 */
namespace Zorv.Network;

public sealed class CharacterLevelUpResponseMessage(WebAPIErrorCode error, CharacterExpGrowthResponse? response)
    : AnswerMessage<CharacterExpGrowthResponse>(error, response);

/// <summary>Raises a student with books.</summary>
public sealed class CharacterExpNetworkTask : SessionTask<CharacterExpGrowthRequest, CharacterExpGrowthResponse>
{
    public long TargetCharacterId { get; set; }

    /// <summary>
    /// Maps the server id of an item stack to the number spent from it.
    /// </summary>
    public Dictionary<long, long> ConsumedItemDBIdAndCount { get; set; } = [];

    protected override CharacterExpGrowthRequest BuildRequest() => new()
    {
        TargetCharacterServerId = TargetCharacterId,
        ConsumeRequestDB = new ConsumeRequestDB(ConsumedItemDBIdAndCount),
    };

    protected override void Apply(CharacterExpGrowthResponse answer)
    {
        Account.CharacterInventory.Sync(answer.CharacterDB);
        Account.ItemInventory.Sync(answer.ConsumeResultDB);
        Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
    }

    /// <summary>
    /// The answer may be null here, so listeners check the error before reading it.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, CharacterExpGrowthResponse? answer) =>
        new CharacterLevelUpResponseMessage(error, answer);
}
