namespace Zorv.Screens;

// What other code asks of screens that come later. The builder of one takes its lines out of here; the compiler then compares the two.

public abstract class UISpecialOperationLobby : UIBase, IEventLobby
{
    public abstract void SetData(EventContentSeasonInfo seasonInfo);

    public abstract void ShowStageSelectInfo(CampaignStageInfo stageInfo, CampaignStageHistoryDB? stageHistory);

    public abstract void OpenShortcutPopup(EventContentSeasonInfo targetSeason, EventContentStageInfo targetStage);

    public abstract void OpenShortcutTab(StageDifficulty difficulty);

    public abstract void RefreshContent();
}

public abstract class UIEventArchive : UIBase;

public abstract class UIEventBuffSelectPopup : UIBase
{
    public abstract void Initialize(EventContentMainStageSaveDB saveDB, EventContentBuffGroupData data,
        Action<EventContentMainStageSaveDB> deBuffSelectBonusCheck);
}

public abstract class UIEventBuffInfo : UIBase
{
    public abstract void Initialize(EventContentMainStageSaveDB saveDB);
}
