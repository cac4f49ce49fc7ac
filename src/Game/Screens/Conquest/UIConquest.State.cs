using System.Globalization;

namespace Zorv.Screens;

// What the account holds, and how it came to that.
public sealed partial class UIConquest
{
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
        dropdownStepLabel.Text = NameOfStep(CurrentViewingStep);
        previousStep.SceneObject.SetActive(CurrentViewingStep > 0);
        nextStep.SceneObject.SetActive(CurrentViewingStep < StepCount - 1);
        challengeButton.SceneObject.SetActive(StepsOf(StageDifficulty.VeryHard) > 0);
        challengeButton.label!.Text = Word(CurrentStageDifficulty == StageDifficulty.VeryHard ? "UI_Conquest_Challenge_Back"
            : "UI_Conquest_Challenge");
        conquestGoal.Text = EventTexts.Format(StepRow(CurrentViewingStep)?.StepGoalLocalize ?? "", LocalizeStep);
        var (taken, tiles) = Map.GetConquestedAndTotalTileCount(CurrentViewingStep);
        var (found, boxes) = Map.GetObtainedAndTotalObjectCount(seasonInfo.EventContentId, CurrentViewingStep);
        tileCount.Text = $"{LocalizeTile} {Share(taken, tiles)}";
        boxCount.Text = $"{LocalizeTreasureBox} {Share(found, boxes)}";
        var hasSettlement = Data.TryGetCalculateRewardExcel(seasonInfo.EventContentId, out var settlement);
        calculateRoot.SetActive(hasSettlement && CurrentStageDifficulty != StageDifficulty.VeryHard);
        calculateGauge.Value = hasSettlement ? Math.Min(1, (float)info.CalculateRewardConditionValue / settlement.CalculateConditionParcelAmount) : 0;
        calculateGaugeText.Text = hasSettlement ? Share(info.CalculateRewardConditionValue, settlement.CalculateConditionParcelAmount) : "";
        calculateHint.SceneObject.SetActive(CanCollect);
        ShowCalculateTag();
        ConquestUnexpectedEventExcelData? surprise = null;
        suddenEventRoot.SetActive(eventExcel.UseUnexpectedEvent && Data.TryGetUnexpectedEnemyExcel(seasonInfo.EventContentId, out surprise));
        if (surprise != null)
        {
            suddenEventGauge.Value = (float)info.EventGauge / surprise.ConditionAmount;
            suddenEventGaugeText.Text = Share(info.EventGauge, surprise.ConditionAmount);
        }
        RefreshLock();
        RefreshErosion();
        foreach (var tag in tagList)
            if (tag != null)
                tag.RefreshStars();
    }

    /// <summary>A full gauge shows on each tile that pays.</summary>
    private void ShowCalculateTag()
    {
        List<ConquestTileVisual> paying = !CanCollect ? [] : Map!.ConquestTileVisualList.FindAll(static tile =>
            tile.Data.IsPlayerTerritory() && tile.Data.ConquestTileExcel.TileType != ConquestTileType.Start);
        while (calculateTags.Count < paying.Count)
            calculateTags.Add(SceneObject.Instantiate(HexaTileCalculateReward, TagRoot.Transform));
        for (var i = 0; i < calculateTags.Count; i++)
            calculateTags[i].SetData(i < paying.Count ? paying[i] : null, stage.Camera);
    }

    /// <summary>What opens the step that is looked at.</summary>
    private void RefreshLock()
    {
        stepLockRoot.SetActive(CurrentViewingStep > MaxOpenedStep);
        if (CurrentViewingStep <= MaxOpenedStep)
            return;
        var date = StepRow(CurrentViewingStep)?.OpenConditions.OfType<ConquestDateOffsetCondifion>().FirstOrDefault();
        var opens = date == null ? default : TimeService.GetLastRefreshDate(seasonInfo.OpenTime.AddDays(date.DateOffset));
        var day = opens.ToString("M/d HH:mm", CultureInfo.InvariantCulture);
        stepLock.Text = CurrentViewingStep == 0 ? EventTexts.Format("UI_Conquest_Lock_Day", day)
            : opens > ServerClock.Now ? EventTexts.Format("UI_Conquest_Lock_Date", CurrentViewingStep, LocalizeStep, day)
            : EventTexts.Format("UI_CONQUESTLOBBY_MAPFOG_INFO_CATEGORY1", CurrentViewingStep, LocalizeStep);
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
