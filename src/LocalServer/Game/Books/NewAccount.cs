/*
 * Fills the books of a new account from the default settings. Purse, furniture and cafe are
 * written outright, then students are welcomed through the ledger. Their server ids are read back,
 * because the representative and the teams refer to them. Items, emblems, backgrounds and mails
 * come last. The account's level must be set beforehand, since the purse's limits depend on it.
 */
namespace Zorv.LocalServer;

/// <summary>What every player begins with.</summary>
internal static class NewAccount
{
    public static void Fill(ServerCall call)
    {
        var settings = DataManager.Need<DefaultSettingData>();
        call.Write(Books.Purse, Purse(call, settings));
        // The settings are shared between calls, so each piece is cloned before it gets a number
        // of this account.
        call.Write(Books.Furniture, settings.DefaultFurnitureDBs.ConvertAll(piece => Numbered(piece.Clone(), call)));
        call.Write(Books.Cafe, new CafeDB
        {
            CafeDBId = call.NextNumber(),
            AccountId = call.Account,
            CafeRank = 1,
            LastUpdate = call.Now,
            IsNew = true
        });
        // A student comes as she is described, not as a reward would bring her.
        foreach (var student in settings.DefaultCharacters)
            call.Ledger.Welcome(student.Clone());
        // Read only after the welcomes: taken earlier, the pairs would lack the default students,
        // and Team captures this list too.
        var students = call.Read(Books.Characters).ConvertAll(static student => (student.UniqueId, student.ServerId));
        call.Ledger.Account.RepresentCharacterServerId = (int)settings.GetDefaultRepresentCharacterServerId(students);
        // The first battles of missions and of stories need no choice.
        EchelonType[] kinds = [EchelonType.Adventure, EchelonType.Scenario];
        // Each kind gets its own copy of every default team, so three rows make six teams.
        call.Write(Books.Echelons, [.. kinds.SelectMany(type => settings.DefaultEchelons.Select(row => Team(type, row.EchlonId)))]);
        call.Ledger.Give(settings.GetDefaultEquipmentsAndItems());
        call.Ledger.Give(settings.GetDefaultEmblems());
        call.Ledger.Give(DataManager.Need<FriendData>().BackgroundExcels.Where(static background => background.IsDefault)
            .Select(static background => new ParcelInfo(ParcelType.IdCardBackground, background.Id, 1)));
        if (settings.TryGetDefaultMailDBs(call.Now, out var mails))
            foreach (var mail in mails)
                call.Send(mail.MailType, [.. mail.Rewards.Select(static parcel => parcel.Clone())], comment: $"Mail_Welcome_{mail.Id}");

        EchelonDB Team(EchelonType type, long number)
        {
            var team = settings.EchelonDBCreate(number, call.Account, students);
            team.EchelonType = type;
            return team;
        }
    }

    private static FurnitureDB Numbered(FurnitureDB piece, ServerCall call)
    {
        piece.ServerId = call.NextNumber();
        return piece;
    }

    /// <summary>Every currency has an amount and a time, from which it grows. Tickets are there from the first day.</summary>
    private static AccountCurrencyDB Purse(ServerCall call, DefaultSettingData settings)
    {
        var purse = settings.GetDefaultCurrency();
        purse.AccountLevel = call.Ledger.Account.Level;
        var most = CurrencyService.GetMaxChargeAndRefill(purse.AccountLevel, purse.AcademyLocationRankSum).Refill;
        foreach (var type in CurrencyValue.DBCurrencyTypes)
        {
            // A daily refill is capped by the level's limit: a refill of 5 under a limit of 3
            // gives 3. Without a row, or with another refill type, it is 0.
            var tickets = DataManager.Need<CurrencyData>().TryGetValue(type, out var row) && row.DailyRefillType == DailyRefillType.Default
                ? Math.Min(row.DailyRefillAmount, most[type]) : 0;
            // An amount that the defaults already name stays; only missing currencies get the
            // tickets. The time is set for both.
            purse.CurrencyDict.TryAdd(type, tickets);
            purse.UpdateTimeDict[type] = call.Now;
        }
        return purse;
    }
}
