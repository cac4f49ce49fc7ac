namespace Zorv.Screens;

/// <summary>On the root of each season's place: how it is shown in the lobby.</summary>
public sealed class UIWorldRaidSeasonOption : Behaviour
{
    [Bind] public UIWorldRaidAniPlayer AnimationPlayer = null!;

    /// <summary>Sizes the place with the lobby along that axis, so that it can't be dragged there.</summary>
    public bool FixLocationXScroll, FixLocationYScroll;
    public Widget? LocationWidget;

    /// <summary>The boss whose first coming is celebrated; 0 for none.</summary>
    public long OpenEventBossGroupID;
    public bool LobbyBGGradient;

    public void ApplyOptions(UIWorldRaidLobby lobby)
    {
        AnimationPlayer.lobby = lobby;
        if (LocationWidget == null || !FixLocationXScroll && !FixLocationYScroll)
            return;
        var panel = lobby.LocationScrollView.Panel;
        LocationWidget.SetSize(new(FixLocationXScroll ? panel.Width : LocationWidget.Width,
            FixLocationYScroll ? panel.Height : LocationWidget.Height));
    }

    /// <summary>Once a season.</summary>
    public void CheckOpenedBossIsSpecificBoss(long groupId)
    {
        var seen = ClientSaveDataRepository.Instance.Get<WorldRaidSaveData>();
        if (OpenEventBossGroupID == 0 || OpenEventBossGroupID != groupId || seen.GetSpecificBossOpenCheckGroupIds().Contains(groupId))
            return;
        seen.SetSpecificBossOpenGroupId(groupId);
        AnimationPlayer.CheckOpenedBossIsSpecificBoss();
    }
}
