/*
 * Serves three tables around tutorials: the tutorials by id, the guide's lines grouped by talk,
 * and the hint images for lost battles grouped by content. Each class rebuilds its dictionary on
 * load and only reads it afterwards. The hints are the one lookup with a choice in it: it narrows
 * by content and type, falls back in steps, and draws one of the rows that fit.
 */
namespace Zorv.Data;

public class TutorialNewData : DataBase
{
    private Dictionary<long, TutorialExcel> tutorialTable = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<TutorialExcelTable>();

    /// <summary>
    /// Rows with id 0 are dropped before the dictionary is built, because a second one would make
    /// `ToDictionary` throw. Any other duplicate id still does.
    /// </summary>
    protected override void LoadDataFromTables() =>
        tutorialTable = DataManager.GetTable<TutorialExcelTable>().Rows().Where(row => row.ID != 0).ToDictionary(row => row.ID);

    /// <summary>
    /// A new list for each call, so a caller may sort or trim it without harm to the table.
    /// </summary>
    public List<TutorialExcel> GetTutorialList() => [.. tutorialTable.Values];

    public List<TutorialExcel> GetCompulsoryTutorialList() => [.. tutorialTable.Values.Where(row => row.CompulsoryTutorial)];

    public override bool ValidateExcel()
    {
        foreach (var id in tutorialTable.Keys)
            DataValidator.Validate_AddUniqueId(this, id);
        return true;
    }
}

/// <summary>What the guide says in tutorials, by talk.</summary>
public class TutorialCharacterDialogData : DataBase
{
    private Dictionary<long, List<TutorialCharacterDialogExcel>> tutorialCharacterDialogTable = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<TutorialCharacterDialogExcelTable>();

    protected override void LoadDataFromTables() =>
        tutorialCharacterDialogTable = DataManager.GetTable<TutorialCharacterDialogExcelTable>().Rows().ListsBy(row => row.TalkId);

    public override bool ValidateData() => true;

    /// <summary>
    /// Null for an unknown talk; otherwise the stored list itself.
    /// </summary>
    public List<TutorialCharacterDialogExcel>? GetDialgList(long talkId) => tutorialCharacterDialogTable.GetValueOrDefault(talkId);
}

/// <summary>The hints after a lost battle.</summary>
public class TutorialFailureData : DataBase
{
    /// <summary>
    /// The type stands beside its row, so the predicates of `SelectImageExcel` read it from the
    /// pair.
    /// </summary>
    private Dictionary<TutorialFailureContentType, List<(string Type, TutorialFailureImageExcel Row)>> imageTable = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<TutorialFailureImageExcelTable>();

    protected override void LoadDataFromTables() =>
        imageTable = DataManager.GetTable<TutorialFailureImageExcelTable>().Rows().ListsBy(row => row.Contents, row => (row.Type, row));

    public override bool ValidateData() => true;

    /// <summary>One for this kind of loss, else one for the content, else a common one.</summary>
    public TutorialFailureImageExcel? SelectImageExcel(TutorialFailureContentType contents, string type) =>
        PickOf(contents, row => row.Type.Equals(type, StringComparison.OrdinalIgnoreCase))
        ?? PickOf(contents, row => row.Type.Equals("None", StringComparison.OrdinalIgnoreCase))
        ?? SelectCommonImageExcel();

    /// <summary>
    /// The common hints are the rows of content `None`, whatever their type; null if there are
    /// none.
    /// </summary>
    public TutorialFailureImageExcel? SelectCommonImageExcel() => PickOf(TutorialFailureContentType.None, _ => true);

    /// <summary>
    /// Null both when the content has no rows and when none of them fits, and this lets the `??`
    /// chain of `SelectImageExcel` go on to its next choice. Among several that fit, one is drawn
    /// by its index.
    /// </summary>
    private TutorialFailureImageExcel? PickOf(TutorialFailureContentType contents,
        Predicate<(string Type, TutorialFailureImageExcel Row)> fits) =>
        imageTable.GetValueOrDefault(contents)?.FindAll(fits) is { Count: > 0 } rows ? rows[new PseudoRandom().Next(0, rows.Count)].Row
        : null;
}
