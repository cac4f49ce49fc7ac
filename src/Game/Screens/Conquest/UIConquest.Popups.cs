using System.Collections;

namespace Zorv.Screens;

// What lies over the map: popups that tell of all of it, and those that come back with it.
public sealed partial class UIConquest
{
    [Bind] public ZorvButton mapInfoButton = null!, calculateGaugeDetailButton = null!;

    /// <summary>A student's page that one of them has opened leads back here, and then they open again, in this order.</summary>
    public List<string> OpenedPopupUIs { get; } = [];

    public ConquestSaveData LocalSaveData => Seen;

    public void SaveLocalSaveData() => Seasons.Save();

    public void Remember(UIBase popup)
    {
        if (!OpenedPopupUIs.Contains(popup.Name))
            OpenedPopupUIs.Add(popup.Name);
    }

    private void PreparePopups()
    {
        mapInfoButton.onClick.Add(() => UIManager.Instance.OpenAsync<UIPopup_Conquest_MapInfo>(popup => popup.SetData(this)));
        calculateGaugeDetailButton.onClick.Add(OnClickCalculateDetail);
    }

    /// <summary>What land costs counts for the player's level.</summary>
    private void HandleConquer(ConquestNormalConquerNetworkMessage message)
    {
        if (message.IsLevelUp)
            UIManager.Instance.OpenAsync<UILevelUpPopup>(popup =>
                popup.Initialize(ZorvAccount.Instance.AccountInfo.Level, true, () => RefreshConquestState(null)));
        else
            RefreshConquestState(null);
    }

    private void ReopenPopups(bool isBack)
    {
        if (isBack)
            StartRoutine(CoReopenPopups());
        else
            OpenedPopupUIs.Clear();
    }

    private IEnumerator CoReopenPopups()
    {
        foreach (var popup in OpenedPopupUIs.ToArray())
            yield return UIManager.Instance.Open<UIBase>(name: popup);
    }

    /// <summary>What the land would pay now, by the rule by which it does.</summary>
    private void OnClickCalculateDetail()
    {
        if (Conquest.MapDataContainer is not ConquestTileMapDataContainer maps)
            return;
        var rewards = ConquestService.GetCalculateRewards(seasonInfo.EventContentId, maps.GetAllPlayableTileList(), Conquest.ConquestedTileDBs,
            Conquest.ConquestObjectDBs);
        var (rewarded, eroded) = maps.GetCalculateRewardedAndErodedTileCount();
        UIManager.Instance.OpenAsync<UIPopup_ConquestRewardInfo>(popup => popup.SetData(eventExcel, rewards, rewarded, eroded));
    }

    /// <summary>Looks at a step, and then does there what was asked for.</summary>
    public void MoveCameraToStage(int step, Action arrived)
    {
        if (HasStep(step) && !IsSameMap(step))
        {
            news.Afterwards(arrived);
            GoTo(CurrentStageDifficulty, step);
        }
        else
        {
            StartRoutine(CoMoveToStage(step, arrived));
        }
    }

    private IEnumerator CoMoveToStage(int step, Action arrived)
    {
        UnselectTileVisual();
        yield return CoMoveToStep(step);
        SaveView();
        arrived();
    }
}
