using System.Collections;

namespace Zorv.Network;

/// <summary>What was recruited, whatever way it was paid for; none after a refusal.</summary>
public sealed class ShopBuyGachaResponseMessage(WebAPIErrorCode error, ParcelResultDB? parcelResultDB, long merchandiseUniqueId)
    : NetworkResponseMessage(error)
{
    public ParcelResultDB? ParcelResultDB { get; } = parcelResultDB;

    public long MerchandiseUniqueId { get; } = merchandiseUniqueId;
}

/// <summary>Recruiting students. Missions that it completes are told when the new ones have been seen.</summary>
public abstract class RecruitTask<TRequest, TResponse>
    : SessionTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    private ParcelResultDB? granted;

    public long MerchandiseUniqueId { get; set; }

    /// <summary>The banner.</summary>
    public long ShopUniqueId { get; set; }

    /// <summary>As the player saw it.</summary>
    public ParcelCost? Cost { get; set; }

    protected override IEnumerator ProcessSession()
    {
        HoldMissionToasts(true);
        return base.ProcessSession();
    }

    protected override void Release() => HoldMissionToasts(false);

    protected void Grant(TResponse answer, ParcelResultDB result)
    {
        granted = result;
        SyncParcels(answer, result);
    }

    /// <summary>The answer tells what is left of the gems instead of the whole purse.</summary>
    protected static void SyncPayment(ShopBuyGacha2Response answer)
    {
        if (Account.CurrencyInfo.DBCache is AccountCurrencyDB known)
        {
            var purse = new AccountCurrencyDB(known.CurrencyDict, known.UpdateTimeDict)
            {
                AccountLevel = known.AccountLevel,
                AcademyLocationRankSum = known.AcademyLocationRankSum
            };
            purse.CurrencyDict[CurrencyTypes.GemBonus] = answer.GemBonusRemain;
            purse.CurrencyDict[CurrencyTypes.GemPaid] = answer.GemPaidRemain;
            purse.UpdateTimeDict[CurrencyTypes.GemBonus] = purse.UpdateTimeDict[CurrencyTypes.GemPaid] = answer.UpdateTime;
            Account.CurrencyInfo.SyncCurrency(purse, true);
        }
        Account.ItemInventory.Sync(answer.ConsumedItems, false);
    }

    /// <summary>Without a purse: what was paid is settled by itself.</summary>
    protected static ParcelResultDB BuildParcelResult(ShopBuyGacha2Response answer)
    {
        var drawn = answer.GachaResults ?? [];
        var characters = drawn.Select(static result => result.Character).OfType<CharacterDB>().ToList();
        return new()
        {
            CharacterDBs = characters.Count > 0 ? characters : null,
            CharacterNewUniqueIds = characters.Count > 0 ? characters.ConvertAll(static character => character.UniqueId) : null,
            ItemDBs = answer.AcquiredItems.ToDictionary(static item => item.ServerId),
            SecretStoneCharacterIdAndCounts = drawn.Where(static result => result.Stone != null)
            .CountBy(static result => result.CharacterId).ToDictionary(),
        };
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, TResponse? answer) =>
        new ShopBuyGachaResponseMessage(error, answer == null ? null : granted, MerchandiseUniqueId);
}
