/*
 * Lists the buffs taken on the current event map and, for each, the students it affects.
 * UIEventBuffInfo turns the buff ids in the save into rows for its scroll list; the button on a
 * row opens UIEventBuffInfoDetail with that row's buff. The detail screen tests the student table
 * against the buff's rule and builds one icon per match from a template. Initialize of the list
 * screen has to come before OnOpened, which reads the save.
 */
namespace Zorv.Screens;

/// <summary>What was taken on this map so far.</summary>
public sealed class UIEventBuffInfo : UIBase
{
    [Bind] public UIEventBuffInfoScrollController controller = null!;

    private EventContentMainStageSaveDB eventSaveDB = null!;

    public void Initialize(EventContentMainStageSaveDB saveDB) => eventSaveDB = saveDB;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Cleared before the null test, so that opening without a save shows an empty list and not
        // the former one.
        controller.ClearItems();
        if (eventSaveDB == null)
            return;
        // Ids without a row in the buff table become null, and OfType drops them.
        controller.AddItems(eventSaveDB.SelectedBuffDict.Values
            .Select(static id => DataManager.Need<EventContentData>().TryGetBuffExcel(id, out var row) ? new EventContentBuffData(row, "", "") : null)
            .OfType<EventContentBuffData>());
        controller.ResetScroll();
    }

    public override void SampleLoading()
    {
        // Pretends that the first and third buff of the first group were taken on turns 1 and 2,
        // so the group needs at least three.
        if (SampleEvent.Season(EventContentType.Stage) is { EventContentId: var id } && SampleEvent.MapOf(id) is EventContentStageInfo map
            && DataManager.Need<EventContentData>().TryGetBuffGroupData(id, map.UniqueId, 1, out var group))
            Initialize(new() { SelectedBuffDict = { [1] = group.BuffDatas[0].BuffId, [2] = group.BuffDatas[2].BuffId } });
    }
}

public sealed class UIEventBuffInfoScrollController : ScrollViewController<EventContentBuffData>;

public sealed class UIEventBuffInfoItem : ScrollViewElement<EventContentBuffData>
{
    [Bind] public Picture buffIcon = null!;
    [Bind] public Label buffInfo = null!;
    [Bind] public ZorvButton detailButton = null!;

    private EventContentBuffData buffData = null!;

    /// <summary>
    /// The field is read at the click, so a row that was given other data opens the buff it shows
    /// now.
    /// </summary>
    protected override void OnCreate() =>
        detailButton.onClick.Add(() => UIManager.Instance.OpenAsync<UIEventBuffInfoDetail>(popup => popup.Initialize(buffData)));

    public override void SetData(EventContentBuffData data)
    {
        buffData = data;
        UIService.SetUITexture(buffIcon, data.IconPath, "");
        buffInfo.Text = ScreenLooks.Localize(data.BuffDescriptionLocalizeCodeId);
    }
}

/// <summary>Which students it concerns: those on the map, those at home, and those that haven't come yet.</summary>
public sealed class UIEventBuffInfoDetail : UIBase
{
    [Bind] public Picture buffIcon = null!;
    [Bind] public Label buffInfo = null!;
    [Bind] public ScrollView eventBuffDetailListScrollView = null!;
    [Bind] public Grid eventBuffDetailListGrid = null!;
    [Bind] public UIEventBuffDetailItem eventBuffDetailListItemTemplate = null!;

    public void Initialize(EventContentBuffData data)
    {
        UIService.SetUITexture(buffIcon, data.IconPath, "");
        buffInfo.Text = ScreenLooks.Localize(data.BuffDescriptionLocalizeCodeId);
        var account = ZorvAccount.Instance;
        // Collects the unique ids of main and support students in the running map's teams. Without
        // a running map the team list is empty, so the forced access to the task inside the lambda
        // isn't reached. Server ids that aren't in the player's inventory all become 0.
        var onMap = (CampaignTask.ActivatedTask?.EchelonList ?? [])
            .Select(static team => CampaignTask.ActivatedTask!.GetEchelonObject(team)).OfType<EchelonObject>()
            .SelectMany(static team => team.MainServerId.Concat(team.SupportServerId))
            .Select(id => account.CharacterInventory.Find(id)?.UniqueId ?? 0).ToHashSet();
        // Ids are put in sets because each student is looked up in them several times, for sorting
        // and for drawing.
        var owned = account.CharacterInventory.All.Select(static student => student.UniqueId).ToHashSet();
        // Takes the first child until none is left. This relies on DestroyNow lowering the child
        // count at once; with a delayed removal the loop wouldn't end.
        while (eventBuffDetailListGrid.Transform.ChildCount > 0)
            DestroyNow(eventBuffDetailListGrid.Transform.GetChild(0).SceneObject);
        // True sorts before false in descending order: students on the map come first, then other
        // owned ones, then the missing, each group by name. A student on the map gets the mark, a
        // missing one is dimmed.
        foreach (var student in Concerned(data).OrderByDescending(student => onMap.Contains(student.Id))
            .ThenByDescending(student => owned.Contains(student.Id))
            .ThenBy(static student => DataManager.Need<LocalizeEtcData>().GetName(student.LocalizeEtcId), SortingService.Names))
            Utility.InstanceWithTemplate(eventBuffDetailListItemTemplate, eventBuffDetailListGrid.Transform)
                .SetData(student, onMap.Contains(student.Id), !owned.Contains(student.Id));
        // Needed once, after all icons are in the grid.
        eventBuffDetailListGrid.Reposition();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        eventBuffDetailListScrollView.ResetPosition();
    }

    /// <summary>All students that the player may know.</summary>
    private static IEnumerable<CharacterExcel> Concerned(EventContentBuffData data)
    {
        var characters = DataManager.Need<CharacterData>();
        // A student must be complete or released, and either visible in the collection or
        // obtainable by secret stones, before the buff's rule is tried at all.
        return characters.GetStudentsData().Where(row =>
            row.ProductionStep is ProductionStep.Complete or ProductionStep.Release
            && (row.CollectionVisible || UIService.IsCanGainCharacterBySecretStone(row.Id)) && IsConcerned(row));

        bool IsConcerned(CharacterExcel row)
        {
            // Only the three adaptation rules use these; the others read the character's own row.
            var stats = characters.GetStatData(row.Id);
            // Rule None doesn't mean no condition: it compares the character's tags with the
            // buff's tag. The remaining rules compare one property with the buff's list of values,
            // and an unknown rule fits nobody.
            return data.EventContentBuffEnumType switch
            {
                EventContentBuffFindRule.None => row.GetTagsArray().Contains(data.CharacterTag),
                EventContentBuffFindRule.WeaponType => Is(row.WeaponType),
                EventContentBuffFindRule.SquadType => Is(row.SquadType),
                EventContentBuffFindRule.StreetBattleAdaptation => Is(stats.StreetBattleAdaptation),
                EventContentBuffFindRule.OutdoorBattleAdaptation => Is(stats.OutdoorBattleAdaptation),
                EventContentBuffFindRule.IndoorBattleAdaptation => Is(stats.IndoorBattleAdaptation),
                EventContentBuffFindRule.BulletType => Is(row.BulletType),
                EventContentBuffFindRule.School => Is(row.School),
                EventContentBuffFindRule.TacticRange => Is(row.TacticRange),
                _ => false,
            };
        }

        // Compares the enum member's name as text, so spelling and case must match exactly. One
        // match is enough: a buff that lists two schools concerns the students of both.
        bool Is<T>(T value) where T : struct, Enum => data.EventContentBuffEnumValues.Exists(name => name == value.ToString());
    }

    public override void SampleLoading()
    {
        // The account is filled first, because Initialize reads its inventory to sort and dim the
        // students.
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.Stage) is { EventContentId: var id } && SampleEvent.MapOf(id) is EventContentStageInfo map
            && DataManager.Need<EventContentData>().TryGetBuffGroupData(id, map.UniqueId, 1, out var group))
            Initialize(group.BuffDatas[0]);
    }
}

public sealed class UIEventBuffDetailItem : Behaviour
{
    [Bind] public Picture characterIcon = null!;
    [Bind] public SceneObject buffOn = null!, dim = null!;

    /// <summary>
    /// The two flags are independent of each other: one lights the mark, the other dims the icon.
    /// </summary>
    public void SetData(CharacterExcel character, bool isOnMap, bool isUnknown)
    {
        UIService.SetCharacterParcelTexture(characterIcon, character.TextureDir, true);
        buffOn.SetActive(isOnMap);
        dim.SetActive(isUnknown);
    }
}
