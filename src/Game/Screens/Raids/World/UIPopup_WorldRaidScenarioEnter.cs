/*
 * Shows the scenario stage of a raid boss and starts its battle. SetInfo looks the stage up by the
 * boss's group and draws at once, without waiting for the popup to open. Entering passes the
 * inventory and mail checks, and the battle is never a practice one.
 */
using BossAppearState = Zorv.Accounts.WorldRaidObject.BossAppearState;

namespace Zorv.Screens;

/// <summary>What is left of a boss when the city has done its part. It costs nothing, and pays once.</summary>
public sealed class UIPopup_WorldRaidScenarioEnter : UIBase
{
    [Bind] public UIWorldRaidBossInfo uIWorldRaidBossInfo = null!;
    [Bind] public SceneObject LastBossTag = null!, ClearTag = null!, AvailableFormationObject = null!;
    [Bind] public ZorvButton AvailableFormationButton = null!, EnterButton = null!;
    [Bind] public UIBossSkillViewer SkillViewer = null!;
    [Bind] public UISmallParcelCard[] RewardCards = [];

    private WorldRaidSeasonInfo? seasonInfo;
    private WorldRaidBossGroupInfo? groupInfo;
    private WorldRaidStageInfo? currentStepstageInfo;

    private static ZorvAccount Account => ZorvAccount.Instance;

    protected override void OnCreate()
    {
        base.OnCreate();
        AvailableFormationButton.onClick.Add(OnClickEchelonConstraintButton);
        EnterButton.onClick.Add(OnClickEnter);
    }

    public void SetInfo(WorldRaidSeasonInfo currentSeasonInfo, WorldRaidBossGroupInfo selectGroupInfo)
    {
        seasonInfo = currentSeasonInfo;
        groupInfo = selectGroupInfo;
        // A failed lookup leaves the stage null; SetUI then draws nothing and the enter button
        // does nothing.
        DataManager.Need<WorldRaidData>().TryGetScenarioBossInfoByGroupId(selectGroupInfo.GroupId, out currentStepstageInfo);
        SetUI();
    }

    private void SetUI()
    {
        if (currentStepstageInfo is not WorldRaidStageInfo stage || groupInfo is not WorldRaidBossGroupInfo group)
            return;
        // May be null when the player has no record of this stage. The reward cards below then
        // count as not taken.
        var boss = Account.WorldRaidObject.GetPlayingLocalBossDB(group.GroupId, stage.Id);
        uIWorldRaidBossInfo.SetLocalBoss(stage, boss);
        // Both tags are set from this one state, so at most one is on, and neither in any state
        // but these two.
        var state = Account.WorldRaidObject.GetCurrentBossAppearState(seasonInfo!, group);
        ClearTag.SetActive(state == BossAppearState.Clear);
        LastBossTag.SetActive(state == BossAppearState.Scenario);
        AvailableFormationObject.SetActive(group.EchelonConstraintGroupId != 0);
        SkillViewer.SetData(stage.RaidCharacterId);
        // If Summarize gives null, the unsummarized list is shown instead. The cards are disabled
        // only when a record exists and says the boss was ever cleared.
        WorldRaidRewards.Show(RewardCards, ParcelService.Summarize(stage.VisibleClearRewards, true) ?? stage.VisibleClearRewards,
            boss is { IsCleardEver: true });
    }

    public void OnClickEchelonConstraintButton()
    {
        if (groupInfo is { GroupId: var id })
            UIManager.Instance.OpenAsync<UIPopup_WorldRaid_FormationInfo>(popup => popup.SetData(id));
    }

    public void OnClickEnter()
    {
        // The inventory check stands last because it may show a message, which is pointless
        // without a stage and a season.
        if (currentStepstageInfo is WorldRaidStageInfo stage && seasonInfo is WorldRaidSeasonInfo season
            && Account.CheckInventoryToEnterAndShowMessage(() => UIManager.Instance.Close(this)))
            Account.MailBox.CheckMailCountComesToSoftcap(() => new WorldRaidEntrance(season, stage, false).Enter(), WorldRaidEntrance.CloseLists);
    }

    public override void Sample()
    {
        var season = WorldRaidSamples.Fill();
        DataManager.Need<WorldRaidData>().TryGetGroupInfo(WorldRaidSamples.Beaten, out var group);
        SetInfo(season, group!);
    }
}
