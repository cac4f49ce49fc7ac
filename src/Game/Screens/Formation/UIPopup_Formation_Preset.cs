/*
 * Shows the player's presets one tab at a time and keeps the state that the rows depend on: the
 * edited team, the current tab and the preset being copied. Initialize names the edited team and
 * should run before rows are drawn, or they judge the default one. OnOpened then clears any
 * copying and fills the list for the remembered tab. A tab change goes through
 * OnChangedEchelonGroup to RefreshScrollView, and copy mode is switched only by SetCopySource,
 * which redraws title, buttons and rows.
 */
namespace Zorv.Screens;

/// <summary>Formations that the player keeps, in groups; the last tab holds those that fought last.</summary>
public sealed partial class UIPopup_Formation_Preset : UIBase
{
    [Bind] public Label titleLabel = null!;
    [Bind] public IntTabController tabController = null!;
    [Bind] public ZorvButton echelonGroupEditNameButton = null!, copyCancelButton = null!;
    [Bind] public UIFormationPresetScrollViewController scrollView = null!;
    [Bind(Optional = true)] public SceneObject? listEmptyMark;
    [Bind(Optional = true)] public Label? recentCopyNoticeLabel;

    /// <summary>
    /// Null means that nothing is being copied. It outlives a change of tab, so a preset can be
    /// pasted into another group.
    /// </summary>
    private EchelonPresetDB? copySource;

    public EchelonType CurrentFormationEchelonType { get; private set; } = EchelonType.Adventure;

    /// <summary>The team that is being edited.</summary>
    public long CurrentEchelonEntityId { get; private set; } = 1;

    /// <summary>Comes back as it was left.</summary>
    public int CurrentTabIndex { get; private set; }

    public bool IsCopyMode => copySource != null;

    /// <summary>
    /// Groups take the tabs from 0 to GroupCount - 1: with four groups, index 4 is the recent tab.
    /// </summary>
    public bool IsRecentTab => CurrentTabIndex >= GroupCount;

    public bool IsCurrentFormationEmpty => Team.IsEmpty();

    private static int GroupCount => ConstData.CommonData.FormationPresetNumberOfEchelonTab;

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static EchelonListObject Teams => Account.EchelonInfo;

    /// <summary>
    /// Looked up at each use, so it follows changes in the account.
    /// </summary>
    private EchelonObject Team => Teams.GetEchelon(CurrentFormationEchelonType, CurrentEchelonEntityId);

    protected override void OnCreate()
    {
        base.OnCreate();
        tabController.OnChanged += OnChangedEchelonGroup;
        // The recent tab has no name to edit, so from there the editor opens on group 0.
        echelonGroupEditNameButton.onClick.Add(() =>
            UIManager.Instance.OpenAsync<UIPopup_Formation_Notice>(notice =>
                notice.InitializeEditName(false, IsRecentTab ? 0 : CurrentTabIndex, 0)));
        copyCancelButton.onClick.Add(() => SetCopySource(null));
        // A renamed preset redraws the list without moving the scroll position; a renamed group
        // only touches the tabs.
        this.Hear<ChangePresetNameMessage>(message =>
        {
            if (message.isPresetName)
                RefreshScrollView(false);
            else
                RefreshTabName();
        });
    }

    public void Initialize(EchelonType echelonType, long echelonEntityId) =>
        (CurrentFormationEchelonType, CurrentEchelonEntityId) = (echelonType, echelonEntityId);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        RefreshTabName();
        SetCopySource(null);
        // OnChangedEchelonGroup ignores the tab that is already current, so the list has to be
        // filled by the call that follows.
        tabController.SetTab(CurrentTabIndex);
        RefreshScrollView(true);
    }

    private void OnChangedEchelonGroup(bool on, int key)
    {
        if (!on || key == CurrentTabIndex)
            return;
        // Set before the refresh, which reads it to pick the source and the number of places.
        // ShowMode follows because the notice about copying depends on the tab.
        CurrentTabIndex = key;
        RefreshScrollView(true);
        ShowMode();
    }

    private void RefreshTabName()
    {
        // The recent tab lies beyond GroupCount and keeps its own text. Tabs without a group in
        // the account are left alone too.
        for (var group = 0; group < GroupCount && group < tabController.Tabs.Length && group < Teams.PresetGroupDBs.Count; group++)
            foreach (var label in tabController.Tabs[group].GetComponentsInChildren<Label>(includeInactive: true))
                label.Text = Teams.GetPresetGroupDBLabel(group);
    }

    public void RefreshScrollView(bool isTabChanged)
    {
        var presets = new List<EchelonPresetDB>();
        for (var i = 0; i < (IsRecentTab ? ConstData.CommonData.FormationPresetRecentNumberOfEchelon
            : ConstData.CommonData.FormationPresetNumberOfEchelon); i++)
        {
            // A tab whose group the account doesn't have gives an empty list.
            if (!IsRecentTab && CurrentTabIndex >= Teams.PresetGroupDBs.Count)
                break;
            if (Teams.GetEchelonPresetDB(CurrentTabIndex, i) is not EchelonPresetDB preset)
                continue;
            // Recent teams are numbered by their position, since IsCopySource tells presets apart
            // by group and index, and the row's label is looked up by index.
            if (IsRecentTab)
                preset.Index = i;
            presets.Add(preset);
        }
        scrollView.ClearItems();
        scrollView.AddItems(presets);
        Utility.SetActive(listEmptyMark, presets.Count == 0);
        if (isTabChanged)
            scrollView.ResetScroll();
    }

    // Copying.

    public bool IsCopySource(EchelonPresetDB preset) =>
        copySource is EchelonPresetDB source && (source.GroupIndex, source.Index) == (preset.GroupIndex, preset.Index);

    /// <summary>Null ends it.</summary>
    public void SetCopySource(EchelonPresetDB? source)
    {
        // Set first, because ShowMode and the redrawn rows both read it.
        copySource = source;
        ShowMode();
        scrollView.Refresh();
    }

    private void ShowMode()
    {
        titleLabel.Text = ScreenLooks.Localize(IsCopyMode ? "UI_FormationPreset_Paste_Label" : "UI_Popup_FormationPreset_Title");
        copyCancelButton.SceneObject.SetActive(IsCopyMode);
        echelonGroupEditNameButton.SceneObject.SetActive(!IsCopyMode);
        // Copying can start on the recent tab but nothing can be pasted there, so the notice shows
        // only in that case.
        Utility.SetActive(recentCopyNoticeLabel, IsCopyMode && IsRecentTab);
    }

    /// <summary>Ends copying as well.</summary>
    public override void OnBack()
    {
        SetCopySource(null);
        base.OnBack();
    }

    public override void Sample()
    {
        SampleAccount.FillTeam();
        long[] students = [.. Account.CharacterInventory.All.Where(static who => who.SquadType == SquadType.Main)
            .Select(static who => who.UniqueId)];
        var groups = Enumerable.Range(0, GroupCount).Select(static group => new EchelonPresetGroupDB(group)).ToList();
        // Fills the first two places of each group with four students each, starting at student 0
        // and student 1, and leaves the others empty.
        foreach (var group in groups)
            for (var i = 0; i < ConstData.CommonData.FormationPresetNumberOfEchelon; i++)
                group[i] = i > 1 ? new EchelonPresetDB(group.GroupIndex, i)
                    : new EchelonPresetDB(group.GroupIndex, i, [.. students.Skip(i).Take(4)], [0, 0], students[i], [students[i]]);
        Teams.Sync(new EchelonPresetListResponse { PresetGroupDBs = [.. groups] });
    }
}

public sealed class UIFormationPresetScrollViewController : ScrollViewController<EchelonPresetDB>;
