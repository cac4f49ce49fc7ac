using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

// What the account holds, and how it came to that.
public sealed partial class UIConquest
{
    private const float BannerSeconds = 1.6f;

    /// <summary>A full one is collected by a tap on own land.</summary>
    private bool CanCollect => Data.TryGetCalculateRewardExcel(seasonInfo.EventContentId, out var row) && row.CalculateConditionParcelAmount > 0
        && CurrentStageDifficulty != StageDifficulty.VeryHard && !IsMainStory
        && Conquest.ConquestInfoDB?.CalculateRewardConditionValue >= row.CalculateConditionParcelAmount;

    private static string Share(long part, long whole) => string.Create(CultureInfo.InvariantCulture, $"{part}/{whole}");

    public void RefreshConquestUI()
    {
        if (Map == null || Conquest.ConquestInfoDB is not ConquestInfoDB info)
            return;
        mapName.Text = Word(eventExcel.EvnetMapNameLocalize);
        dropdownStepLabel.Text = EventTexts.Format("UI_CONQUESTMAPMANAGE_MANAGE_STEP", CurrentViewingStep + 1, LocalizeStep);
        previousStep.SceneObject.SetActive(CurrentViewingStep > 0);
        nextStep.SceneObject.SetActive(CurrentViewingStep < StepCount - 1);
        conquestGoal.Text = EventTexts.Format(StepRow(CurrentViewingStep)?.StepGoalLocalize ?? "", LocalizeStep);
        var (taken, tiles) = Map.GetConquestedAndTotalTileCount(CurrentViewingStep);
        var (found, boxes) = Map.GetObtainedAndTotalObjectCount(seasonInfo.EventContentId, CurrentViewingStep);
        tileCount.Text = $"{LocalizeTile} {Share(taken, tiles)}";
        boxCount.Text = $"{LocalizeTreasureBox} {Share(found, boxes)}";
        var hasSettlement = Data.TryGetCalculateRewardExcel(seasonInfo.EventContentId, out var settlement);
        calculateGauge.Value = hasSettlement ? Math.Min(1, (float)info.CalculateRewardConditionValue / settlement.CalculateConditionParcelAmount) : 0;
        calculateGaugeText.Text = hasSettlement ? Share(info.CalculateRewardConditionValue, settlement.CalculateConditionParcelAmount) : "";
        calculateHint.SceneObject.SetActive(CanCollect);
        ConquestUnexpectedEventExcelData? surprise = null;
        suddenEventRoot.SetActive(eventExcel.UseUnexpectedEvent && Data.TryGetUnexpectedEnemyExcel(seasonInfo.EventContentId, out surprise));
        if (surprise != null)
        {
            suddenEventGauge.Value = (float)info.EventGauge / surprise.ConditionAmount;
            suddenEventGaugeText.Text = Share(info.EventGauge, surprise.ConditionAmount);
        }
        RefreshLock();
        foreach (var tag in tagList)
            if (tag != null)
                tag.RefreshStars();
    }

    /// <summary>What opens the step that is looked at.</summary>
    private void RefreshLock()
    {
        stepLockRoot.SetActive(CurrentViewingStep > MaxOpenedStep);
        if (CurrentViewingStep <= MaxOpenedStep)
            return;
        var date = StepRow(CurrentViewingStep)?.OpenConditions.OfType<ConquestDateOffsetCondifion>().FirstOrDefault();
        var opens = date == null ? default : TimeService.GetLastRefreshDate(seasonInfo.OpenTime.AddDays(date.DateOffset));
        stepLock.Text = opens > ServerClock.Now
            ? EventTexts.Format("UI_Conquest_Lock_Date", CurrentViewingStep, LocalizeStep, opens.ToString("M/d HH:mm", CultureInfo.InvariantCulture))
            : EventTexts.Format("UI_CONQUESTLOBBY_MAPFOG_INFO_CATEGORY1", CurrentViewingStep, LocalizeStep);
    }

    // One refresh at a time. What is asked for meanwhile comes behind it.

    public void RefreshConquestState(Action? finished)
    {
        if (isRefreshing)
        {
            refreshAgain = true;
            finished?.Invoke();
            return;
        }
        StartRoutine(CoRefreshState(finished));
    }

    private IEnumerator CoRefreshState(Action? finished)
    {
        isRefreshing = true;
        using (InputProtecter.Hold(InputLayer.Animation))
        {
            do
            {
                refreshAgain = false;
                yield return CoShowNews();
            }
            while (refreshAgain);
        }
        isRefreshing = false;
        finished?.Invoke();
    }

    private IEnumerator CoShowNews()
    {
        if (Map == null)
            yield break;
        List<(ulong, long)> once = [];
        List<ConquestDisplayInfo> news = [.. Conquest.ConquestDisplayInfos ?? []];
        Conquest.ConquestDisplayInfos?.Clear();
        // The conditions look at the map, so it learns the state first.
        Map.Data.SyncTile(Conquest.ConquestedTileDBs);
        Map.Data.SyncObject(Conquest.ConquestObjectDBs);
        news.AddRange(Conquest.MapDataContainer?.GetSyncStateDisplayInfo(CurrentStageDifficulty, CurrentViewingStep, Seen.TileMapEventDBs,
            once.AddRange) ?? []);
        news = [.. news.OrderBy(static info => info.DisplayOrder)];
        var opening = news.FindLast(static info => info.Type == ConquestDisplayType.StepOpen);
        yield return Map.CoSync(opening == null ? MaxOpenedStep : (int)opening.GetParameterAsLong() - 1);
        RefreshConquestUI();
        foreach (var info in news)
            if (info.Type != ConquestDisplayType.StepOpen || info == opening)
                yield return CoShow(info);
        Seen.AddTileMapEventDBs(once);
        SaveView();
        RefreshConquestUI();
    }

    private void SaveView()
    {
        var seen = Seen;
        seen.EventContentId = seasonInfo.EventContentId;
        seen.StageDifficulty = CurrentStageDifficulty;
        seen.CurrentViewingStepDict![CurrentStageDifficulty] = CurrentViewingStep;
        seen.MaxOpenedStepDict![CurrentStageDifficulty] = MaxOpenedStep;
        Seasons.Save();
    }

    private IEnumerator CoShow(ConquestDisplayInfo info)
    {
        var tile = Map!.Find(info.TileUniqueId);
        switch (info.Type)
        {
            case ConquestDisplayType.TileConquered when tile != null:
                yield return tile.CoPlayFx();
                break;
            case ConquestDisplayType.TileUpgraded when tile != null:
                yield return tile.CoPlayFx();
                yield return CoBanner(LocalizeUpgrade, $"{Word(tile.Data.ConquestTileExcel.TileNameLocalize)}  Lv.{tile.Data.Level}");
                break;
            case ConquestDisplayType.UnexpectedEvent when tile != null:
                mover.PlayCameraTranslateAni(tile.Transform.Position, false);
                yield return tile.CoPlayFx();
                yield return CoBanner(LocalizeSudden, ScreenLooks.Localize("UI_Conquest_Surprise"));
                break;
            case ConquestDisplayType.BossOpen:
                yield return CoBanner(ScreenLooks.Localize("UI_Mark_Boss"), ScreenLooks.Localize("UI_Conquest_Boss"));
                break;
            case ConquestDisplayType.StepComplete:
                yield return CoBanner(StepName(info), ScreenLooks.Localize("UI_Conquest_Step_Complete"));
                break;
            case ConquestDisplayType.StepObjectComplete:
                yield return CoBanner(StepName(info), EventTexts.Format("UI_Conquest_Box_Complete", LocalizeTreasureBox));
                break;
            case ConquestDisplayType.StepOpen:
                CurrentViewingStep = (int)info.GetParameterAsLong();
                InitCamera(false);
                yield return CoBanner(StepName(info), ScreenLooks.Localize("UI_Conquest_Step_Open"));
                yield return Map.CoSync(MaxOpenedStep);
                break;
        }
    }

    private string StepName(ConquestDisplayInfo info) =>
        EventTexts.Format("UI_CONQUESTMAPMANAGE_MANAGE_STEP", info.GetParameterAsLong() + 1, LocalizeStep);

    private IEnumerator CoBanner(string title, string text)
    {
        bannerTitle.Text = title;
        bannerText.Text = text;
        Banners.Play("UIAni_Conquest_Banner");
        yield return new WaitSeconds(BannerSeconds);
    }

    // Steps.

    private void ShowStep(int step)
    {
        if (step < 0 || step >= StepCount || isRefreshing)
            return;
        UnselectTileVisual();
        var isSame = Conquest.MapDataContainer?.IsSameMap(CurrentStageDifficulty, step, CurrentStageDifficulty, CurrentViewingStep) == true;
        CurrentViewingStep = step;
        SaveView();
        if (isSame)
        {
            InitCamera(false);
            RefreshConquestUI();
        }
        else
        {
            UIManager.Instance.StartRoutine(CoReopen());
        }
    }

    /// <summary>Another file is another map.</summary>
    private IEnumerator CoReopen()
    {
        using var hold = InputProtecter.Hold(InputLayer.UIOpen);
        UIManager.Instance.Close(this);
        yield return UIManager.Instance.Open<UIConquest>();
    }

    public void DeleteConquestObjectVisual(long objectId)
    {
        if (Conquest.ConquestObjectDBs?.Find(thing => thing.ConquestObjectDBId == objectId) is ConquestEventObjectDB thing
            && Map?.Find(thing.TileUniqueId) is ConquestTileVisual tile && tile.ObjectVisual != null)
        {
            Destroy(tile.ObjectVisual);
            tile.ObjectVisual = null;
        }
    }
}
