/*
 * Puts one of three questions to the player: import a preset, overwrite one, or type a new name
 * for a preset or a group. Each of the Initialize methods sets up the view through Show and leaves
 * in `confirmed` what is to happen on OK. The OK button and submitting the text field both end in
 * OnClickOk, which closes the popup and runs that action. Import and overwrite go back to the
 * caller's callback, while new names are checked and sent to the server from here.
 */
namespace Zorv.Screens;

/// <summary>Asks before a formation is replaced, and takes new names.</summary>
public sealed class UIPopup_Formation_Notice : UIBase
{
    [Bind] public Label titleLabel = null!, messageLabel = null!;
    [Bind] public PresetTeam beforeTeam = null!, afterTeam = null!;
    [Bind] public SceneObject arrow = null!, naming = null!;
    [Bind] public TextInput nameInput = null!;
    [Bind] public IntTabController groupTabs = null!;
    [Bind] public ZorvButton okButton = null!, cancelButton = null!;

    /// <summary>
    /// Starts as an action that does nothing, so OK needs no null check.
    /// </summary>
    private Action confirmed = static () => { };
    /// <summary>
    /// The group that NameGroup will rename. ChooseGroup sets it together with the text, so the two
    /// belong to the same tab.
    /// </summary>
    private int tabIndex;

    private static EchelonListObject Teams => ZorvAccount.Instance.EchelonInfo;

    protected override void OnCreate()
    {
        base.OnCreate();
        okButton.onClick.Add(OnClickOk);
        nameInput.OnSubmit.Add(OnClickOk);
        cancelButton.onClick.Add(OnBack);
        // A tab that goes off is ignored, and so are hidden tabs: while a preset is being named, a
        // tab event would otherwise put a group's name into the input.
        groupTabs.OnChanged += (on, group) =>
        {
            if (on && groupTabs.SceneObject.ActiveSelf)
                ChooseGroup(group);
        };
    }

    public void InitializeImport(EchelonPresetDB preset, Action callback)
    {
        Show("UI_FormationPreset_Import", "UI_FormationPreset_Import_Ask", null, preset);
        confirmed = callback;
    }

    public void InitializeOverwrite(EchelonPresetDB beforeDB, EchelonPresetDB afterDB, Action callback)
    {
        Show("UI_FormationPreset_Overwrite", "UI_FormationPreset_Overwrite_Ask", beforeDB, afterDB);
        confirmed = callback;
    }

    public void InitializeEditName(bool isPresetName, int targetTabIndex, int targetElementIndex)
    {
        Show(isPresetName ? "UI_FormationPreset_Name" : "UI_FormationPreset_GroupName", "", null, null);
        groupTabs.SceneObject.SetActive(!isPresetName);
        var constants = ConstData.CommonData;
        nameInput.Limit = (int)(isPresetName ? constants.FormationPresetEchelonSlotTextLength
            : constants.FormationPresetEchelonTabTextLength);
        if (isPresetName)
        {
            nameInput.Value = Teams.GetPresetDBLabel(targetTabIndex, targetElementIndex);
            confirmed = () => NamePreset(targetTabIndex, targetElementIndex);
            return;
        }
        // Stops at the shorter of tabs and groups: with five tabs and four groups the fifth keeps
        // its text. Inactive labels are included because a tab may hold labels that are hidden at
        // the moment.
        for (var group = 0; group < groupTabs.Tabs.Length && group < Teams.PresetGroupDBs.Count; group++)
            foreach (var label in groupTabs.Tabs[group].GetComponentsInChildren<Label>(includeInactive: true))
                label.Text = Teams.GetPresetGroupDBLabel(group);
        groupTabs.SetTab(targetTabIndex);
        // Called directly as well, so that index and text are right even if SetTab raises no
        // event.
        ChooseGroup(targetTabIndex);
        confirmed = NameGroup;
    }

    /// <summary>
    /// Text typed for the previous group is replaced, not kept.
    /// </summary>
    private void ChooseGroup(int group) => (tabIndex, nameInput.Value) = (group, Teams.GetPresetGroupDBLabel(group));

    /// <summary>
    /// Which teams are null decides the layout. Import passes only `after` and shows one team;
    /// overwrite passes both and adds the arrow; naming passes neither and gets the text input.
    /// </summary>
    private void Show(string title, string message, EchelonPresetDB? before, EchelonPresetDB? after)
    {
        titleLabel.Text = ScreenLooks.Localize(title);
        messageLabel.Text = message == "" ? "" : ScreenLooks.Localize(message);
        beforeTeam.SceneObject.SetActive(before != null);
        arrow.SetActive(before != null);
        afterTeam.SceneObject.SetActive(after != null);
        naming.SetActive(after == null);
        beforeTeam.SetData(before);
        afterTeam.SetData(after);
    }

    /// <summary>Null for none, and for one that has been refused.</summary>
    private string? CheckName()
    {
        var name = nameInput.Value.Trim();
        if (name == "")
            return null;
        // The service checks names only when the language is Japanese; in other languages anything
        // that isn't blank passes.
        if (GameSetting.Language != Language.Jp || LocalizeService.FormationPresetNameCheck_Japanese(name))
            return name;
        UIManager.Instance.OpenMessagePopup("AccountNicknameWrongForm");
        return null;
    }

    private void NamePreset(int tab, int index)
    {
        if (CheckName() is not string name || Teams.GetEchelonPresetDB(tab, index) is not EchelonPresetDB preset)
            return;
        // The name goes onto a clone, so the account's preset keeps its old label while the
        // request is under way.
        var named = preset.Clone();
        named.Label = name;
        NetworkTaskManager.Send(new EchelonPresetSaveNetworkTask { echelonPresetDB = named });
    }

    private void NameGroup()
    {
        if (CheckName() is not string name)
            return;
        NetworkTaskManager.Send(new EchelonPresetGroupRenameNetworkTask { PresetGroupIndex = tabIndex, PresetGroupLabel = name });
    }

    private void OnClickOk()
    {
        // Closes first, so a message about a refused name opens after this popup has gone. The
        // name is read from the input only after that.
        UIManager.Instance.Close(this);
        confirmed();
    }

    public override void Sample()
    {
        SampleAccount.FillTeam();
        long[] students = [.. ZorvAccount.Instance.CharacterInventory.All.Where(static who => who.SquadType == SquadType.Main)
            .Select(static who => who.UniqueId)];
        InitializeOverwrite(new EchelonPresetDB(0, 0, [.. students.Take(4)], [0, 0], 0, null),
            new EchelonPresetDB(0, 0, [.. students.Skip(1).Take(4)], [0, 0], 0, null), static () => { });
    }
}
