/*
 * Serves four small tables of the lobby: card backgrounds, guide pages, loading pictures and
 * memory lobbies. Each class loads its table, builds its dictionaries from the rows and then
 * answers from them. They differ in how they treat an unknown key: some give an empty text or
 * list, while two methods of MemoryLobbyData throw and need a check beforehand. LoadingImageData
 * also holds a random source, with which it draws a picture by weight.
 */
namespace Zorv.Data;

/// <summary>The backgrounds of ID cards.</summary>
public class FriendData : DataBase
{
    private Dictionary<long, IdCardBackgroundExcel> backgroundExcels = [];

    public IEnumerable<long> BgIds => backgroundExcels.Keys;
    public IEnumerable<IdCardBackgroundExcel> BackgroundExcels => backgroundExcels.Values;

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<IdCardBackgroundExcelTable>();

    protected override void LoadDataFromTables() =>
        backgroundExcels = DataManager.GetTable<IdCardBackgroundExcelTable>().Rows().ToDictionary(row => row.Id);

    /// <summary>
    /// An unknown background gives the empty text; TryGetBgExcel reports the miss instead.
    /// </summary>
    public string GetBgPath(long id) => backgroundExcels.TryGetValue(id, out var row) ? row.BgPath : "";

    public bool TryGetBgExcel(long id, out IdCardBackgroundExcel excel) => backgroundExcels.TryGetValue(id, out excel);

    public override bool ValidateExcel()
    {
        foreach (var id in backgroundExcels.Keys)
            DataValidator.Validate_AddUniqueId(this, id);
        return true;
    }
}

/// <summary>The pages of the information guide.</summary>
public class InformationData : DataBase
{
    private Dictionary<long, List<InformationExcel>> informationTable = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<InformationExcelTable>();

    /// <summary>
    /// Rows with GroupID 0 belong to no group and are left out, so asking for group 0 gives no
    /// pages.
    /// </summary>
    protected override void LoadDataFromTables() =>
        informationTable = DataManager.GetTable<InformationExcelTable>().Rows().Where(row => row.GroupID != 0).ListsBy(row => row.GroupID);

    /// <summary>
    /// Not null for any id: an unknown group gives a new empty list, a known one the stored list
    /// itself.
    /// </summary>
    public List<InformationExcel> GetPageExcel(long groupID) => informationTable.GetValueOrDefault(groupID) ?? [];
}

/// <summary>The pictures of loading screens, some shown more often than others.</summary>
public class LoadingImageData : DataBase
{
    /// <summary>
    /// Sorted by ID so that the weighted draw walks through the pictures in a fixed order, and the
    /// same drawn number picks the same picture.
    /// </summary>
    private SortedDictionary<long, LoadingImageExcel> dictionary = [];

    /// <summary>
    /// Replaced on each load, so code that keeps a reference to it goes on using the earlier
    /// source.
    /// </summary>
    public IRandomService random { get; private set; } = new PseudoRandom();

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<LoadingImageExcelTable>();

    protected override void LoadDataFromTables()
    {
        dictionary = new(DataManager.GetTable<LoadingImageExcelTable>().Rows().LastBy(row => row.ID));
        random = new PseudoRandom();
    }

    /// <summary>The empty text when there are none.</summary>
    public string GetRandomImagePath()
    {
        // Needed ahead of the draw, as Last below throws when there are no pictures.
        if (dictionary.Count == 0)
            return "";
        // The weights are laid end to end and the drawn number falls into one of them. With
        // weights 50, 30 and 20, a draw of 60 leaves 10 after the first picture and -20 after the
        // second, so the second is shown. A weight of 0 can't push the rest below zero, so the
        // loop passes over such a picture.
        var left = random.Next(0, dictionary.Values.Sum(row => row.DisplayWeight));
        foreach (var row in dictionary.Values)
            if ((left -= row.DisplayWeight) < 0)
                return GetImagePath(row);
        // Reached only if the rest didn't fall below zero, as with a draw of 0 when the weights
        // are all 0. The last picture then stands in, so the method still returns one.
        return GetImagePath(dictionary.Values.Last());
    }

    public static string GetImagePath(LoadingImageExcel row) => RowValues.Localized(row.ImagePathKr, row.ImagePathJp);

    public override bool ValidateExcel()
    {
        foreach (var id in dictionary.Keys)
            DataValidator.Validate_AddUniqueId(this, id);
        return true;
    }
}

/// <summary>The lobbies that a memory with a character unlocks.</summary>
public class MemoryLobbyData : DataBase
{
    private Dictionary<long, MemoryLobbyExcel> dic = [];
    private Dictionary<long, List<MemoryLobbyExcel>> sortTable = [];

    public IEnumerable<long> Ids => dic.Keys;

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<MemoryLobbyExcelTable>();

    protected override void LoadDataFromTables()
    {
        dic = DataManager.GetTable<MemoryLobbyExcelTable>().Rows().ToDictionary(row => row.Id);
        // Groups the rows of `dic`, which has to be filled first. A character may have several
        // lobbies, hence a list for each.
        sortTable = dic.Values.ListsBy(row => row.CharacterId);
    }

    public bool HasData(long uniqueId) => dic.ContainsKey(uniqueId);

    public bool TryGet(long uniqueId, out MemoryLobbyExcel excel) => dic.TryGetValue(uniqueId, out excel);

    /// <summary>
    /// Throws KeyNotFoundException for an unknown id. Call HasData first, or use TryGet.
    /// </summary>
    public MemoryLobbyExcel Get(long uniqueId) => dic[uniqueId];

    public bool HasDataByCharacterId(long characterId) => sortTable.ContainsKey(characterId);

    /// <summary>
    /// Throws for a character without a memory lobby, so ask HasDataByCharacterId first. The list
    /// is the stored one and shouldn't be changed.
    /// </summary>
    public List<MemoryLobbyExcel> GetListByCharacterId(long characterId) => sortTable[characterId];

    public override bool ValidateExcel()
    {
        foreach (var id in dic.Keys)
            DataValidator.Validate_AddUniqueId(this, id);
        return true;
    }
}
