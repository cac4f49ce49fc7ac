namespace Zorv.Ui;

public sealed partial class UIEchelonInfo
{
    [Bind(Optional = true)] public ZorvButton? EditButton, PresetButton, MulliganButton;
    [Bind(Optional = true)] public SceneObject? EditButtonActive;

    /// <summary>Either is on its way; a second touch opens nothing more.</summary>
    public bool OpenCharacterDetailOrFormationPopup { get; set; }

    private void CreateButtons()
    {
        EditButton?.onClick.Add(() =>
        {
            if (!isDragging)
                OpenEchelonEdit(SquadType.Main, 0);
        });
        PresetButton?.onClick.Add(() =>
        {
            if (!isDragging)
                UIManager.Instance.OpenAsync<UIPopup_Formation_Preset>(popup => popup.Initialize(EchelonType, EchelonEntityId));
        });
        MulliganButton?.onClick.Add(OnClickMulligan);
    }

    private void OnClickMulligan()
    {
        if (isDragging || !Init)
            return;
        if (Account.OpenCondition.Check(OpenConditionContent.Mulligan) is { Condition: not OpenCondition.Open, Reason: var reason })
            Account.OpenCondition.ShowOpenConditionLockPopup(OpenConditionContent.Mulligan, reason);
        else if (IsDeployedEchelon)
            UIFormation.Toast("Campaign_DisableEchelonChange");
        else if (!IsAllEmpty)
            UIManager.Instance.OpenAsync<UIPopup_Mulligan>(popup => popup.SetData([.. Positions.Select(static position => position.Occupant)], [.. SupportPositions.Select(static position => position.Occupant)], Stored.MulliganUniqueIds, SetMulligan));
    }

    /// <summary>A team that a stage lends can only be looked at.</summary>
    public void SetFixedEchelonInputActive(bool active)
    {
        foreach (var button in new[] { EditButton, PresetButton, MulliganButton })
            if (button != null)
                button.isColliderEnabled = active;
        foreach (var position in Positions)
            position.Empty.isColliderEnabled = active;
        foreach (var position in SupportPositions)
            if (position.GetComponent<TouchArea>() is { } area)
                area.Enabled = active;
    }

    private void RefreshButtons()
    {
        if (EditButtonActive != null)
            EditButtonActive.SetActive(IsMainEmpty);
        // In the arena nobody chooses the first cards.
        Utility.SetActive(MulliganButton, !FormationStage.IsArena(FromUI));
    }

    /// <summary>Says why nothing happens, where a team might be expected to change.</summary>
    public void TellFixed()
    {
        if (IsFixedEchelon)
            UIFormation.Toast("FixedEchelon_CanNotChange");
    }

    public void OpenEchelonEdit(SquadType squadType, long selectCharacterServerId)
    {
        if (OpenCharacterDetailOrFormationPopup || !Init)
            return;
        if (IsDeployedEchelon)
        {
            UIFormation.Toast("Campaign_DisableEchelonChange");
            return;
        }
        OpenCharacterDetailOrFormationPopup = true;
        UIManager.Instance.OpenAsync<UIPopup_Formation_CharEdit>(popup =>
        {
            popup.Initialize(EchelonType, EchelonEntityId, selectCharacterServerId, squadType);
            if (IsFromUIContainsAssist && Account.ClanAssistInventory.FindAssist(selectCharacterServerId) != null)
                popup.SetMyOrAssistFilterTab(UIPopup_Formation_CharEdit.AssistFilterTabIndex);
        });
    }

    public void OpenCharacterDetail(long serverId)
    {
        if (Account.CharacterInventory.Find(serverId) is not { } who)
            return;
        UIManager.Instance.Close<UIPopup_Formation_CharEdit>();
        OpenCharacterDetailOrFormationPopup = true;
        List<long> team = [.. AllPositions.Select(static position => position.Occupant).Where(static other => other is { AssistDB: null }).Select(static other => other!.UniqueId)];
        UICharacterDetail.Open(who.UniqueId, team, null);
    }
}
