/*
 * Connects the team view's buttons with the popups they open and decides when each may be used.
 * CreateButtons adds the handlers; most of these refuse while a figure is dragged, before Init, or
 * for a deployed team, which gets a toast instead. RefreshButtons and SetFixedEchelonInputActive
 * set what can be seen and touched. The overlays are loaded once and kept, and
 * OpenCharacterDetailOrFormationPopup keeps a second editor from opening.
 */
namespace Zorv.Screens;

public sealed partial class UIEchelonInfo
{
    [Bind(Optional = true)] public ZorvButton? EditButton, PresetButton, MulliganButton, SubInfoButton, InfoButton;

    /// <summary>Over an empty team: the editor comes with the students that suit the place best.</summary>
    [Bind(Optional = true)] public ZorvButton? AutoTeamButton;
    [Bind(Optional = true)] public SceneObject? EditButtonActive, MulliganLockObject;
    [Bind(Optional = true)] public UIFormationSubInfoPopup? SubInfoPopup;

    /// <summary>Either is on its way; a second touch opens nothing more.</summary>
    public bool OpenCharacterDetailOrFormationPopup { get; set; }

    private TeamOverlays? overlays;

    private void CreateButtons()
    {
        // The buttons are optional bindings, so a view that lacks some of them still works.
        EditButton?.onClick.Add(() =>
        {
            if (!isDragging)
                OpenEchelonEdit(SquadType.Main, 0);
        });
        AutoTeamButton?.onClick.Add(() => OpenEchelonEdit(SquadType.Main, 0, isProposed: true));
        PresetButton?.onClick.Add(() =>
        {
            if (!isDragging)
                UIManager.Instance.OpenAsync<UIPopup_Formation_Preset>(popup => popup.Initialize(EchelonType, EchelonEntityId));
        });
        MulliganButton?.onClick.Add(OnClickMulligan);
        SubInfoButton?.onClick.Add(OnClickSubInfo);
        SubInfoPopup?.Initialize(this);
        InfoButton?.onClick.Add(OnClickInfo);
    }

    /// <summary>The server id of the leader; 0 without one.</summary>
    public long LeaderId => Array.Find(Positions, static position => position.Character is { IsLeader: true })?.Occupant?.ServerId ?? 0;

    public void OnClickInfo()
    {
        // Nothing is said in these cases; only a deployed team gets a message.
        if (isDragging || IsAllEmpty || !Init)
            return;
        if (IsDeployedEchelon)
            UIFormation.Toast("Campaign_DisableEchelonChange");
        else if (overlays != null)
            overlays.infoPopup.Open();
        else
            LoadOverlays();
    }

    /// <summary>None while the whole team is out of sight.</summary>
    public EchelonInfoPopup? OpenInfo => overlays != null && overlays.infoPopup.SceneObject.ActiveSelf ? overlays.infoPopup : null;

    /// <summary>Few look at them, so they are made at the first touch.</summary>
    private void LoadOverlays() => Utility.InstanceWithLoadAsync<TeamOverlays>(TeamOverlays.Address, Transform, loaded =>
    {
        // Loading can yield nothing; overlays then stays null, and the next touch tries again.
        if (loaded == null)
            return;
        // Two touches before the first load has ended start two loads. The copy that arrives first
        // is kept, and the later one is destroyed here.
        if (overlays != null)
        {
            Destroy(loaded.SceneObject);
            return;
        }
        overlays = loaded;
        // InitUI hands the popups their team view, so it has to come before Open.
        loaded.InitUI(this);
        loaded.infoPopup.Open();
    });

    private void OnClickMulligan()
    {
        if (isDragging || !Init)
            return;
        // The lock is tested first, so a player who hasn't unlocked this sees the reason even for
        // a deployed or empty team. An unlocked but empty team does nothing.
        if (Account.OpenCondition.Check(OpenConditionContent.Mulligan) is { Condition: not OpenCondition.Open, Reason: var reason })
            Account.OpenCondition.ShowOpenConditionLockPopup(OpenConditionContent.Mulligan, reason);
        else if (IsDeployedEchelon)
            UIFormation.Toast("Campaign_DisableEchelonChange");
        else if (!IsAllEmpty)
            UIManager.Instance.OpenAsync<UIPopup_Mulligan>(popup =>
                popup.SetData([.. Positions.Select(static position => position.Occupant)],
                    [.. SupportPositions.Select(static position => position.Occupant)], Stored.MulliganUniqueIds, SetMulligan));
    }

    private void OnClickSubInfo()
    {
        if (isDragging || IsAllEmpty || !Init || SubInfoPopup is not UIFormationSubInfoPopup popup)
            return;
        if (IsDeployedEchelon)
        {
            UIFormation.Toast("Campaign_DisableEchelonChange");
            return;
        }
        popup.SceneObject.SetActive(true);
        // Empty support places are left out, so the list may hold fewer students than there are
        // places and its index is no slot number.
        popup.Initialize(LeaderId,
            [.. SupportPositions.Select(static position => position.Occupant).OfType<CharacterObject>()]);
    }

    /// <summary>A team that a stage lends can only be looked at.</summary>
    public void SetFixedEchelonInputActive(bool active)
    {
        // AutoTeamButton isn't among these, because RefreshButtons hides it for a fixed team.
        foreach (var button in new[] { EditButton, PresetButton, MulliganButton, SubInfoButton, InfoButton })
            if (button != null)
                button.isColliderEnabled = active;
        foreach (var position in Positions)
            position.Empty.isColliderEnabled = active;
        // Support places take touches over their whole area, so the area is switched, not an Empty
        // button as in front.
        foreach (var position in SupportPositions)
            if (position.GetComponent<TouchArea>() is TouchArea area)
                area.Enabled = active;
    }

    private void RefreshButtons()
    {
        // EditButtonActive looks at the front places only, while the automatic team is offered
        // only when the support places are empty too. A lone support student therefore shows the
        // first and hides the second.
        if (EditButtonActive != null)
            EditButtonActive.SetActive(IsMainEmpty);
        Utility.SetActive(AutoTeamButton, IsAllEmpty && !IsFixedEchelon);
        if (SubInfoButton != null)
            SubInfoButton.isColliderEnabled = !IsAllEmpty && !IsFixedEchelon;
        // In the arena the first cards can't be chosen.
        Utility.SetActive(MulliganButton, !FormationStage.IsArena(FromUI));
        Utility.SetActive(MulliganLockObject,
            Account.OpenCondition.Check(OpenConditionContent.Mulligan) is { Condition: not OpenCondition.Open });
    }

    /// <summary>Says why nothing happens, where a team might be expected to change.</summary>
    public void TellFixed()
    {
        if (IsFixedEchelon)
            UIFormation.Toast("FixedEchelon_CanNotChange");
    }

    /// <summary>`isProposed`: with a team that only waits for the player's yes.</summary>
    public void OpenEchelonEdit(SquadType squadType, long selectCharacterServerId, bool isProposed = false)
    {
        // The flag is raised below before the popup has loaded, so a second touch in the meantime
        // ends here. It stays raised when this method returns.
        if (OpenCharacterDetailOrFormationPopup || !Init)
            return;
        if (IsDeployedEchelon)
        {
            UIFormation.Toast("Campaign_DisableEchelonChange");
            return;
        }
        OpenCharacterDetailOrFormationPopup = true;
        // Against an arena opponent the arena's own editor opens, which also has to know the
        // opponent; the start values are the same.
        if (OpponentUserDB is ArenaUserDB opponent)
        {
            UIManager.Instance.OpenAsync<UIPopup_Arena_CharEdit>(popup =>
            {
                popup.Initialize(EchelonType, EchelonEntityId, selectCharacterServerId, squadType);
                popup.SetOpponent(opponent);
            }, Propose);
            return;
        }
        UIManager.Instance.OpenAsync<UIPopup_Formation_CharEdit>(popup =>
        {
            popup.Initialize(EchelonType, EchelonEntityId, selectCharacterServerId, squadType);
            // If the chosen student is a borrowed one, the editor starts on the tab where she can
            // be found.
            if (IsFromUIContainsAssist && Account.ClanAssistInventory.FindAssist(selectCharacterServerId) != null)
                popup.SetMyOrAssistFilterTab(UIPopup_Formation_CharEdit.AssistFilterTabIndex);
        }, Propose);

        // Serves both editors, as the arena's can be passed as a UIPopup_Formation_CharEdit too.
        void Propose(UIPopup_Formation_CharEdit popup)
        {
            if (isProposed)
                popup.OnClickAutoTeamSetting();
        }
    }

    public void OpenCharacterDetail(long serverId)
    {
        // Only the player's own students are looked up, so a borrowed or unknown id opens nothing.
        if (Account.CharacterInventory.Find(serverId) is not CharacterObject who)
            return;
        UIManager.Instance.Close<UIPopup_Formation_CharEdit>();
        OpenCharacterDetailOrFormationPopup = true;
        // The pattern drops borrowed students and also empty places, since null doesn't match it;
        // that is why `other!` holds in the next step.
        List<long> team = [.. AllPositions.Select(static position => position.Occupant).Where(static other => other is { AssistDB: null })
            .Select(static other => other!.UniqueId)];
        UICharacterDetail.Open(who.UniqueId, team, null);
    }
}
