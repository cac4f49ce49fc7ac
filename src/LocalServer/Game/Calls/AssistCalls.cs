/*
 * Lists the students that neighbours lend and rents them out for battles. Offers are worked out
 * anew from Neighbour.All for a team type and a time; what is stored is only the account's own
 * list of rents. Find looks an offer up without any effect, while Rent checks it, charges the fee
 * and records the loan.
 */
namespace Zorv.LocalServer;

/// <summary>Students that the neighbours lend: each once a game day, for a fee at the battle's entry.</summary>
internal static class AssistCalls
{
    /// <summary>
    /// The history holds only rents that still block a student, so the client can tell who has to
    /// wait.
    /// </summary>
    public static void Register(GameServer server) =>
        server.On<ClanAllAssistListRequest, ClanAllAssistListResponse>(static (call, request) => new()
        {
            AssistCharacterDBs = [.. Offers(request.EchelonType, call.Now)],
            AssistCharacterRentHistoryDBs = [.. call.Read(Books.Rents).Where(rent => !rent.IsRentAvailable(call.Now))],
        });

    private static IEnumerable<AssistCharacterDB> Offers(EchelonType type, DateTime now) =>
        Neighbour.All.SelectMany(neighbour => neighbour.Lent(type, now));

    /// <summary>Null when she isn't lent any more.</summary>
    public static AssistCharacterDB? Find(ServerCall call, ClanAssistUseInfo wanted, EchelonType type) =>
        Offers(type, call.Now).FirstOrDefault(offer => offer.AccountId == wanted.CharacterAccountId
            && offer.AssistCharacterServerId == wanted.CharacterDBId);

    /// <summary>
    /// The request only names a student; the record returned and the fee come from the offer and
    /// its slot.
    /// </summary>
    public static AssistCharacterDB Rent(ServerCall call, ClanAssistUseInfo wanted, EchelonType type)
    {
        if (Find(call, wanted, type) is not AssistCharacterDB lent
            || !DataManager.Need<ClanData>().TryGetAssistDataByEchelonTypeAndSlotNumber(type, lent.SlotNumber, out var slot))
            throw new GameError(WebAPIErrorCode.ClanAssistNotValidUse, $"Nobody lends the student {wanted.CharacterDBId}.");
        var rents = call.Change(Books.Rents);
        // Rents whose wait is over go first. Otherwise the test below would find an old one and
        // refuse the student for good.
        rents.RemoveAll(rent => rent.IsRentAvailable(call.Now));
        if (rents.Exists(rent => rent.AssistCharacterDBId == lent.AssistCharacterServerId))
            throw new GameError(WebAPIErrorCode.ClanAssistCoolTime, $"The student {lent.AssistCharacterServerId} has helped today.");
        // The fee depends on team type and slot, and is paid only once the student is known to be
        // free.
        call.Ledger.Pay([new ParcelInfo(CurrencyTypes.Gold, slot!.AssistRentalFeeAmount)]);
        rents.Add(new()
        {
            AssistCharacterAccountId = lent.AccountId,
            AssistCharacterDBId = lent.AssistCharacterServerId,
            RentDate = call.Now
        });
        return lent;
    }
}
