/*
 * Carries out what a row of the preset list offers: import the edited team, edit, copy, paste, or
 * apply a preset to the edited team. A row's buttons call the popup with the row's preset, and the
 * popup either sends a save to the server or, for Apply, runs CoApply to save the team itself.
 * Rows draw their buttons from the popup's copy mode and tab, so they must be refreshed when
 * either changes. Teams deployed on a campaign map block Import and Apply.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What the rows do. Nothing in the account changes before the server has agreed.</summary>
public sealed partial class UIPopup_Formation_Preset
{
    /// <summary>
    /// Null unless the formation screen was entered from a map and a campaign task is active. Both
    /// checks below then answer false, so nothing is blocked away from a map.
    /// </summary>
    private static CampaignMainStageSaveDB? Map =>
        UIManager.Instance.Get<UIFormation>() is UIFormation screen && FormationStage.IsOnMap(screen.FromUI)
        ? CampaignTask.ActivatedTask?.MainStageSave : null;

    private bool IsDeployedEchelon => Map?.IsDeployedEchelon(CurrentEchelonEntityId) == true;

    /// <summary>
    /// One shared member is enough: a preset with students 1 to 4 is refused if student 3 stands in
    /// a deployed team.
    /// </summary>
    private static bool IsFormationCharacterInDeployedEchelon(EchelonObject chosen) =>
        Map?.GetDeployedServerIdList() is List<long> deployed && chosen.AllCharacterServerIds.Exists(deployed.Contains);

    private static void SavePreset(EchelonPresetDB preset) =>
        NetworkTaskManager.Send(new EchelonPresetSaveNetworkTask { echelonPresetDB = preset });

    /// <summary>Keeps the edited team there.</summary>
    public void Import(EchelonPresetDB place)
    {
        if (IsDeployedEchelon)
        {
            UIFormation.Toast("FormationPreset_Ready_Character");
            return;
        }
        // Built before the question opens, so the popup shows the very preset that OK will save.
        var preset = CopyTo(place, FormationPresetSaveData.CreateDB(Team));
        UIManager.Instance.OpenAsync<UIPopup_Formation_Notice>(notice => notice.InitializeImport(preset, () => SavePreset(preset)));
    }

    /// <summary>
    /// The place gives group, index and label, the source gives the members. Copying group 0, index
    /// 2 onto group 1, index 0 yields a preset for group 1, index 0 that keeps the name it had
    /// there.
    /// </summary>
    private static EchelonPresetDB CopyTo(EchelonPresetDB place, EchelonPresetDB source) =>
        new(place.GroupIndex, place.Index, source.StrikerUniqueIds, source.SpecialUniqueIds, source.LeaderUniqueId,
            source.MulliganUniqueIds)
        { Label = place.Label };

    /// <summary>
    /// The editor works on a clone, so the row's preset isn't touched by changes that are never
    /// saved.
    /// </summary>
    public void Edit(EchelonPresetDB preset) =>
        UIManager.Instance.OpenAsync<UIPopup_Formation_CharEdit>(popup => popup.InitializeFromPreset(preset.Clone(), SavePreset));

    public void Paste(EchelonPresetDB place, bool isFilled)
    {
        if (copySource is not EchelonPresetDB source)
            return;
        var copy = CopyTo(place, source);
        // Only a filled place needs the question. If the player declines, Confirm doesn't run and
        // copy mode goes on, so another place can be picked.
        if (isFilled)
            UIManager.Instance.OpenAsync<UIPopup_Formation_Notice>(notice => notice.InitializeOverwrite(place, copy, Confirm));
        else
            Confirm();

        void Confirm()
        {
            SavePreset(copy);
            // Ends copy mode, which also redraws the rows with their usual buttons.
            SetCopySource(null);
        }
    }

    /// <summary>
    /// Makes it the edited team. It goes on when this popup is closed: half a change would leave other teams without their members.
    /// </summary>
    public void Apply(EchelonPresetDB preset)
    {
        // Turns the preset into a team with server ids, which the checks and the save work on. A
        // team whose main slots are all 0 counts as empty, even if it has supporters.
        var chosen = new EchelonObject(preset);
        if (IsDeployedEchelon || IsFormationCharacterInDeployedEchelon(chosen))
            UIFormation.Toast("FormationPreset_Ready_Character");
        else if (Array.TrueForAll(chosen.MainServerId, static id => id == 0))
            UIFormation.Toast("Empty_Echelon");
        else
            UIManager.Instance.StartRoutine(CoApply(chosen));
    }

    private IEnumerator CoApply(EchelonObject chosen)
    {
        // Held across all the yields and released when the routine ends, also by the early `yield
        // break`, so that layer stays held while the save is under way.
        using var hold = InputProtecter.Hold(InputLayer.InitEchelon);
        var isArena = CurrentFormationEchelonType is EchelonType.ArenaAttack or EchelonType.ArenaDefence;
        // A preset without a leader gets the first filled main slot: with leader 0 and slots 0, 7,
        // 9, 0 the leader is 7. Apply has already turned away teams whose slots are all 0, so one
        // is found. Arena teams are saved without mulligan ids.
        var team = new EchelonDB(Account.AccountInfo.AccountServerId)
        {
            EchelonNumber = CurrentEchelonEntityId,
            EchelonType = CurrentFormationEchelonType,
            LeaderServerId = chosen.LeaderServerId != 0 ? chosen.LeaderServerId : Array.Find(chosen.MainServerId, static id => id != 0),
            SkillCardMulliganCharacterIds = isArena ? [] : [.. chosen.MulliganUniqueIds],
        };
        team.TryResetMain([.. chosen.MainServerId]);
        team.TryResetSupport([.. chosen.SupportServerId]);
        // Must be counted before the save, because afterwards the account may hold the new team.
        // ShowSupport below needs both numbers.
        var supportersBefore = Account.EchelonInfo.GetEchelon(CurrentFormationEchelonType, CurrentEchelonEntityId)
            .SupportServerId.Count(static id => id != 0);
        var save = new EchelonSaving(team);
        yield return UIManager.Instance.StartRoutine(save.CoMoveInto(null, null));
        // Without a save the popup stays open and no success is announced.
        if (!save.IsSaved)
            yield break;
        // The screen behind is redrawn only if it is open, and its team is rebuilt before the
        // change in supporters is shown.
        if (UIManager.Instance.GetOpened<UIFormation>() is UIFormation formation)
        {
            yield return formation.UIEchelonInfo.StartRoutine(formation.UIEchelonInfo.InitEchelon(CurrentEchelonEntityId));
            formation.ShowSupport(supportersBefore, team.SupportSlotServerIds.Count(static id => id != 0));
        }
        UIFormation.Toast("FormationPreset_FormationSuccess");
        UIManager.Instance.Close<UIPopup_Formation_Preset>();
    }
}

/// <summary>One saved formation and what can be done with it.</summary>
public sealed class UIFormationPresetScrollViewElement : ScrollViewElement<EchelonPresetDB>
{
    [Bind] public Label echelonNameLabel = null!;
    [Bind] public PresetTeam team = null!;
    [Bind] public ZorvButton editNameButton = null!;
    [Bind]
    public ButtonActivator importButton = null!, editButton = null!, copyButton = null!, formationButton = null!,
        pasteButton = null!;
    [Bind(Optional = true)] public SceneObject? selectMark;

    /// <summary>
    /// Replaced by SetData. The button handlers read this field at the click, so they are added
    /// once and still act on the preset the row shows at that time.
    /// </summary>
    private EchelonPresetDB preset = new();
    private UIPopup_Formation_Preset? popup;
    /// <summary>
    /// Decides whether copy and apply are enabled, and whether Paste asks before it overwrites.
    /// </summary>
    private bool isPresetExist;

    /// <summary>
    /// Looked up on first use and then kept. The row has to sit below the popup in the scene.
    /// </summary>
    private UIPopup_Formation_Preset Popup => popup != null ? popup : popup = GetComponentInParent<UIPopup_Formation_Preset>()!;

    protected override void OnCreate()
    {
        base.OnCreate();
        importButton.onClick.Add(() => Popup.Import(preset));
        editButton.onClick.Add(() => Popup.Edit(preset));
        copyButton.onClick.Add(() => Popup.SetCopySource(preset));
        formationButton.onClick.Add(() => Popup.Apply(preset));
        pasteButton.onClick.Add(() => Popup.Paste(preset, isPresetExist));
        editNameButton.onClick.Add(() =>
            UIManager.Instance.OpenAsync<UIPopup_Formation_Notice>(notice =>
                notice.InitializeEditName(true, Popup.CurrentTabIndex, preset.Index)));
    }

    public override void SetData(EchelonPresetDB item)
    {
        // The preset and isPresetExist must both be set before SetButtons, which reads them.
        preset = item;
        echelonNameLabel.Text = ZorvAccount.Instance.EchelonInfo.GetPresetDBLabel(Popup.CurrentTabIndex, item.Index);
        isPresetExist = team.SetData(item);
        SetButtons();
    }

    private void SetButtons()
    {
        // Normally a group tab shows all but paste, and the recent tab only copy and apply. In
        // copy mode a group tab shows only paste, switched off on the source itself, and the
        // recent tab shows none of them.
        var (isCopying, isGroup, isSource) = (Popup.IsCopyMode, !Popup.IsRecentTab, Popup.IsCopySource(preset));
        Set(importButton, !isCopying && isGroup, !Popup.IsCurrentFormationEmpty);
        Set(editButton, !isCopying && isGroup, true);
        Set(copyButton, !isCopying, isPresetExist);
        Set(formationButton, !isCopying, isPresetExist);
        Set(pasteButton, isCopying && isGroup, !isSource);
        editNameButton.SceneObject.SetActive(!isCopying && isGroup);
        Utility.SetActive(selectMark, isSource);

        // A button that makes no sense in this mode is hidden; one that merely can't be used on
        // this row stays visible but inactive.
        static void Set(ButtonActivator button, bool isShown, bool isOn)
        {
            button.SceneObject.SetActive(isShown);
            button.IsActive = isOn;
        }
    }
}
