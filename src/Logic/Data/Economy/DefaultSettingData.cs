/*
 * Prepares what a new account receives: characters, a first team, parcels, furniture and letters.
 * LoadDataFromTables turns most tables into lists, and DataPreprocessing then builds the
 * characters with the help of CharacterData. ValidateExcel relies on both steps. The methods that
 * need server ids take pairs of unique id and server id from the caller, because the tables know
 * characters by their unique id alone. In those pairs a server id of 0 stands for no character.
 */
namespace Zorv.Data;

/// <summary>A letter that every new account gets. Without a readable start it is never sent.</summary>
public class DefaultMailInfo(DefaultMailExcel row)
{
    public long Id { get; set; } = row.Id;
    public MailType MailType { get; set; } = row.MailType;
    public DateTime SendPeriodFrom { get; set; } = RowValues.Date(row.MailSendPeriodFrom, DateTime.MaxValue);
    /// <summary>
    /// An unreadable end leaves the letter's period open for good.
    /// </summary>
    public DateTime SendPeriodTo { get; set; } = RowValues.Date(row.MailSendPeriodTo, DateTime.MaxValue);
    public List<ParcelInfo> Rewards { get; set; } = RowValues.Parcels(row.RewardParcelTypeLength, row.RewardParcelType, row.RewardParcelId,
        row.RewardParcelAmount);
}

/// <summary>What a new account starts with.</summary>
public class DefaultSettingData : DataBase
{
    private const int MainSlots = 4, SupportSlots = 2;

    private Dictionary<long, DefaultEchelonExcel> defaultEchelonTable = [];
    private List<ParcelInfo> defaultParcels = [];
    private List<DefaultMailInfo> defaultMailInfos = [];
    /// <summary>
    /// 0 until a row in the character table is marked as favorite.
    /// </summary>
    private long defaultRepresentCharacterUniqueId;

    public IEnumerable<DefaultEchelonExcel> DefaultEchelons => defaultEchelonTable.Values;
    public List<CharacterDB> DefaultCharacters { get; private set; } = [];
    public List<FurnitureDB> DefaultFurnitureDBs { get; private set; } = [];

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<DefaultCharacterExcelTable>();
        LoadTableFromAsset<DefaultEchelonExcelTable>();
        LoadTableFromAsset<DefaultParcelExcelTable>();
        LoadTableFromAsset<DefaultFurnitureExcelTable>();
        LoadTableFromAsset<DefaultMailExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        defaultEchelonTable = DataManager.GetTable<DefaultEchelonExcelTable>().Rows().LastBy(row => (long)row.EchlonId);
        defaultParcels = [.. DataManager.GetTable<DefaultParcelExcelTable>().Rows()
            .Select(row => new ParcelInfo(row.ParcelType, row.ParcelId, row.ParcelAmount))];
        // Furniture for which the factory returns null is dropped here. ValidateExcel notices it,
        // because the list is then shorter than the table.
        DefaultFurnitureDBs = [.. DataManager.GetTable<DefaultFurnitureExcelTable>().Rows()
            .Select(row => FurnitureDBFactory.Create(row.Id, row.Location, row.PositionX, row.PositionY, row.Rotation))
            .OfType<FurnitureDB>()];
        defaultMailInfos = [.. DataManager.GetTable<DefaultMailExcelTable>().Rows()
            .FirstBy(row => row.Id, row => new DefaultMailInfo(row)).Values];
    }

    /// <summary>
    /// CharacterData must be filled before this runs. Both results are reset first, so a second run
    /// does not add the characters twice.
    /// </summary>
    public override void DataPreprocessing()
    {
        DefaultCharacters = [];
        defaultRepresentCharacterUniqueId = 0;
        foreach (var row in DataManager.GetTable<DefaultCharacterExcelTable>().Rows())
        {
            if (!DataManager.Need<CharacterData>().TryGetCharacterData(row.CharacterId, out var character))
            {
                DataValidator.WriteErrorLog($"characterExcel is null id = {row.CharacterId}");
                // The row is skipped and loading goes on, but ValidateExcel later returns false,
                // since there are fewer characters than rows.
                continue;
            }
            DefaultCharacters.Add(CharacterDBFactory.Create(character, false, row.Level, row.Exp, row.FavorRank, row.FavorExp,
                row.StarGrade, row.CommonSkillLevel, row.ExSkillLevel, row.PassiveSkillLevel, row.ExtraPassiveSkillLevel,
                row.LeaderSkillLevel));
            // If several rows are marked, the last one whose character exists wins.
            if (row.FavoriteCharacter)
                defaultRepresentCharacterUniqueId = row.CharacterId;
        }
    }

    public bool TryGetEchelon(long id, out DefaultEchelonExcel excel) => defaultEchelonTable.TryGetValue(id, out excel);

    public DefaultEchelonExcel GetEchelon(long echelonId) => defaultEchelonTable.GetValueOrDefault(echelonId);

    /// <summary>
    /// Takes the currency parcels and ignores other types. The same currency listed twice throws
    /// instead of being added up, and the number in the message is the position among all default
    /// parcels, counted from 0. Each call builds a new object, so accounts do not share balances.
    /// </summary>
    public AccountCurrencyDB GetDefaultCurrency()
    {
        var currencies = new Dictionary<CurrencyTypes, long>();
        for (var i = 0; i < defaultParcels.Count; i++)
            if (defaultParcels[i] is { Key.Type: ParcelType.Currency } parcel
                && !currencies.TryAdd((CurrencyTypes)parcel.Key.Id, parcel.Amount))
                throw new DataException($"DefaultParcels 에 중복된 데이터가 작성 됨 : ({i})");
        return new AccountCurrencyDB { CurrencyDict = currencies };
    }

    public List<ParcelInfo> GetDefaultEquipmentsAndItems() =>
        defaultParcels.FindAll(parcel => parcel.Key.Type is ParcelType.Item or ParcelType.Equipment);

    public List<ParcelInfo> GetDefaultEmblems() => defaultParcels.FindAll(parcel => parcel.Key.Type == ParcelType.Emblem);

    /// <summary>
    /// Throws when no character is marked as favorite or when the given pairs lack it. The separate
    /// test of the unique id matters because, with 0 there, a pair whose unique id is 0 could
    /// match.
    /// </summary>
    public long GetDefaultRepresentCharacterServerId(IEnumerable<(long UniqueId, long ServerId)> characterServerIdsAndUniqueIds) =>
        ServerIdOf(characterServerIdsAndUniqueIds, defaultRepresentCharacterUniqueId) is not 0 and var id
        && defaultRepresentCharacterUniqueId != 0 ? id
            : throw new DataException("Default Favorite Character 설정 되어 있지 않음");

    public bool TryGetDefaultMailDBs(DateTime now, out IEnumerable<DefaultMailInfo> defaultMails)
    {
        // The query is lazy: Any runs it until the first match, and the caller's own loop runs it
        // again with the same moment. When nothing matches, the result is an empty sequence, not
        // null.
        defaultMails = defaultMailInfos.Where(mail => TimeService.Between(now, mail.SendPeriodFrom, mail.SendPeriodTo));
        return defaultMails.Any();
    }

    /// <summary>The first team, of the characters as the server made them.</summary>
    public EchelonDB EchelonDBCreate(long echelonId, long accountId,
        IReadOnlyCollection<(long UniqueId, long ServerId)>? characterServerIdsAndUniqueIds)
    {
        if (characterServerIdsAndUniqueIds.IsNullOrEmpty())
            throw new ArgumentException("There are no characters.", nameof(characterServerIdsAndUniqueIds));
        // An unknown team id throws here, unlike in GetEchelon, which returns the default value.
        var row = defaultEchelonTable[echelonId];
        var echelon = EchelonDBFactory.Create(accountId, EchelonType.Adventure, row.EchlonId);
        // Becomes 0 if the leader is not among the given characters; nothing is thrown at this
        // point.
        echelon.LeaderServerId = ServerIdOf(characterServerIdsAndUniqueIds, row.LeaderId);
        echelon.TSSServerId = ServerIdOf(characterServerIdsAndUniqueIds, row.TssId);
        if (!echelon.TryResetMain(Slots(row.GetMainIdArray(), MainSlots)))
            throw new InvalidOperationException("echelon TryResetMain fail");
        if (!echelon.TryResetSupport(Slots(row.GetSupportIdArray(), SupportSlots)))
            throw new InvalidOperationException("echelon TryResetSupport fail");
        return echelon;

        // Translates unique ids into server ids and fills up with zeros to the fixed number of
        // slots. Two main members become their two server ids followed by 0, 0, and five throw. A
        // member missing from the given characters also turns into 0 and keeps its place.
        List<long> Slots(long[] ids, int count) =>
            ids.Length > count ? throw new ArgumentException($"The team {echelonId} has more than {count} members.")
            : [.. ids.Select(id => ServerIdOf(characterServerIdsAndUniqueIds, id)), .. new long[count - ids.Length]];
    }

    /// <summary>
    /// When nothing matches, FirstOrDefault yields a pair of zeros and not null, so the answer is
    /// 0.
    /// </summary>
    private static long ServerIdOf(IEnumerable<(long UniqueId, long ServerId)> characters, long uniqueId) =>
        characters.FirstOrDefault(character => character.UniqueId == uniqueId).ServerId;

    public override bool ValidateExcel()
    {
        // Relies on DataPreprocessing: before it has run, DefaultCharacters is empty and the count
        // below does not match a table that has rows.
        var characters = DefaultCharacters.Select(character => character.UniqueId).ToHashSet();
        foreach (var parcel in defaultParcels)
            DataValidator.ValidateParcel(parcel.Key.Type, parcel.Key.Id, "DefaultParcel Id is not match");
        foreach (var parcel in defaultMailInfos.SelectMany(mail => mail.Rewards))
            DataValidator.ValidateParcel(parcel.Key.Type, parcel.Key.Id, "DefaultMailParcel Id is not match");
        // The two counts reveal rows dropped while loading. Each team may then use just the
        // default characters. An id of 0 is passed over as an empty place for the TSS, main and
        // support members, but the leader is checked without that exception.
        return DataManager.GetTable<DefaultCharacterExcelTable>().DataListLength == DefaultCharacters.Count
            && DataManager.GetTable<DefaultFurnitureExcelTable>().DataListLength == DefaultFurnitureDBs.Count
            && DefaultEchelons.All(row => characters.Contains(row.LeaderId)
                && new[] { row.TssId }.Concat(row.GetMainIdArray()).Concat(row.GetSupportIdArray()).Where(id => id != 0)
                .All(characters.Contains));
    }
}
