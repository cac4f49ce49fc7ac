/*
 * Shows the player's kept cafe layouts on one tab and templates on the other, and lets the player
 * save, apply, clear and rename the kept ones. Presets are fetched during loading if the account
 * holds none, and CafePresetList then hands CafeInfo.Presets to the CafePresetUnit elements. A
 * unit asks first and then sends a network task with its slot, while renaming goes through
 * UIPopup_CafePresetNameEdit. No button changes the drawn list itself: a CafePresetRefreshMessage
 * makes it draw again from CafeInfo.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Ways to furnish the whole room at once: as the player has kept it, or as a template shows it.</summary>
public sealed class UIPopup_CafePreset : UIBase
{
    [Bind] public IntTabController _tabController = null!;
    [Bind] public CafePresetList presetPage = null!;
    [Bind] public CafeTemplateList templatePage = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        // The handler gets a tab and its new state, so (false, 0) hides the kept layouts and
        // (true, 1) shows the templates.
        _tabController.OnChanged += (isOn, tab) => (tab == 0 ? presetPage.SceneObject : templatePage.SceneObject).SetActive(isOn);
        this.Hear<CafePresetRefreshMessage>(_ => presetPage.RefreshList());
    }

    public override IEnumerator Co_Loading()
    {
        // Presets already in the account are reused without a request. The wait has to end before
        // OnOpened, which draws from the same list.
        if (ZorvAccount.Instance.CafeInfo.Presets.Count == 0)
            yield return NetworkTaskManager.Send<CafeListPresetNetworkTask>();
        yield return base.Co_Loading();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        _tabController.SetTab(0);
        presetPage.RefreshList();
    }

    public override void Sample() => SampleCafe.Fill();
}

public sealed class CafePresetList : ScrollViewController<CafePresetDB>
{
    public void RefreshList()
    {
        ClearItems();
        AddItems(ZorvAccount.Instance.CafeInfo.Presets);
    }
}

/// <summary>One kept layout.</summary>
public sealed class CafePresetUnit : ScrollViewElement<CafePresetDB>
{
    [Bind] public Label NameLabel = null!;
    [Bind] public ZorvButton ChangeNameButton = null!;
    [Bind] public ButtonActivator ResetButton = null!;
    [Bind] public ZorvButton SavePresetButton = null!;
    [Bind] public ButtonActivator ApplyPresetButton = null!;

    private CafePresetDB preset = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        ChangeNameButton.onClick.Add(() =>
        {
            // The slot is copied at the click, since SetData may give this element another preset
            // before the popup has opened.
            var slot = preset.SlotId;
            UIManager.Instance.OpenAsync<UIPopup_CafePresetNameEdit>(popup => popup.SetData(slot));
        });
        ResetButton.onClick.Add(() => Ask<CafeClearPresetNetworkTask>("Alert_Delete_Preset", static (task, slot) => task.SlotId = slot));
        SavePresetButton.onClick.Add(() => Ask<CafeUpdatePresetFurnitureNetworkTask>(
            preset.IsEmpty ? "Alert_Save_Current_Cafe_To_Initial_Preset" : "Alert_Save_Current_Cafe_Preset",
            static (task, slot) => task.SlotId = slot));
        ApplyPresetButton.onClick.Add(() =>
            Ask<CafeApplyPresetNetworkTask>("Alert_Apply_Preset_To_Current_Cafe", static (task, slot) => task.SlotId = slot));
    }

    private string ShownName =>
        string.IsNullOrEmpty(preset.PresetName) ? UIService.CafePresetDefaultName(preset.SlotId) : preset.PresetName;

    private void Ask<T>(string messageKey, Action<T, int> fill) where T : AbstractNetworkTask, new()
    {
        // The slot is fixed before the question appears, so a yes acts on the layout that was
        // named in it, even if SetData has replaced preset meanwhile.
        var slot = preset.SlotId;
        UIManager.Instance.OpenMessagePopup(messageKey, [ShownName], () => NetworkTaskManager.Send<T>(task => fill(task, slot)));
    }

    public override void SetData(CafePresetDB item)
    {
        preset = item;
        NameLabel.Text = ShownName;
        // An empty slot has nothing to clear or apply, but it can still be saved to, and then the
        // question uses the text for a first save.
        ResetButton.IsActive = !item.IsEmpty;
        ApplyPresetButton.IsActive = !item.IsEmpty;
    }
}

/// <summary>Names a kept layout.</summary>
public sealed class UIPopup_CafePresetNameEdit : UIBase
{
    private const int MaxLength = 24;

    [Bind] public TextInput presetNameInput = null!;
    [Bind] public ButtonActivator confirmButton = null!;
    [Bind] public ZorvButton cancelButton = null!;

    private int slotId;

    private string CurrentName => ZorvAccount.Instance.CafeInfo.FindPresetDB(slotId)?.PresetName ?? "";

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmButton.onClick.Add(OnClickConfirm);
        cancelButton.onClick.Add(OnBack);
        presetNameInput.OnChange.Add(new EventCall(OnInputChange));
    }

    public void SetData(int slot)
    {
        // CurrentName looks the preset up by slotId, so this has to be set before the hint and the
        // value are filled.
        slotId = slot;
        presetNameInput.Hint!.Text = CurrentName == "" ? UIService.CafePresetDefaultName(slot) : CurrentName;
        presetNameInput.Value = CurrentName;
        confirmButton.IsActive = false;
    }

    /// <summary>One line, and no half characters at its end.</summary>
    private void OnInputChange()
    {
        var name = presetNameInput.Value;
        if (name.IndexOf('\n') is >= 0 and var end)
            name = name[..end];
        // With 24 as the limit, name[23] is the last character kept. If it is the first half of a
        // surrogate pair, the cut falls at 23, so that no pair is split.
        if (name.Length > MaxLength)
            name = name[..(char.IsHighSurrogate(name[MaxLength - 1]) ? MaxLength - 1 : MaxLength)];
        // Written back only if something was cut, so a change event raised by this assignment
        // finds nothing more to cut and ends there.
        if (name != presetNameInput.Value)
            presetNameInput.Value = name;
        confirmButton.IsActive = name != "" && name != CurrentName;
    }

    private void OnClickConfirm()
    {
        var name = presetNameInput.Value;
        // Only the Japanese setting checks the wording. A refused name leaves the popup open with
        // the text still in it.
        if (GameSetting.Language == Language.Jp && !LocalizeService.CommentCheck_Japanese(name))
        {
            UIManager.Instance.OpenMessagePopup("AccountNicknameWrongForm");
            return;
        }
        NetworkTaskManager.Send(new CafeRenamePresetNetworkTask { SlotId = slotId, PresetName = name });
        OnBack();
    }

    public override void Sample()
    {
        SampleCafe.Fill();
        SetData(0);
    }
}
