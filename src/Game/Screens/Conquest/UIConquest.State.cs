/*
 * Brings everything written or marked on the screen in line with what the account holds.
 * RefreshConquestUI is the centre: it reads Map, the conquest info and the season's tables, then
 * calls ShowTags, RefreshLock and RefreshErosion for their parts. It changes no progress, so it
 * can be called again after any change of step or land. DeleteConquestObjectVisual stands apart
 * and takes a single object's picture off its tile.
 */
using System.Globalization;

namespace Zorv.Screens;

// What the account holds, and how it came to that.
public sealed partial class UIConquest
{
    /// <summary>A full one is collected by a tap on own land.</summary>
    private bool CanCollect => Data.TryGetCalculateRewardExcel(seasonInfo.EventContentId, out var row) && row.CalculateConditionParcelAmount > 0
        && CurrentStageDifficulty != StageDifficulty.VeryHard && !IsMainStory
        && Conquest.ConquestInfoDB?.CalculateRewardConditionValue >= row.CalculateConditionParcelAmount;

    /// <summary>
    /// A count as text, such as 3/12, the same in every culture.
    /// </summary>
    private static string Share(long part, long whole) => string.Create(CultureInfo.InvariantCulture, $"{part}/{whole}");

    public void RefreshConquestUI()
    {
        // Until the map is loaded and the account's info is there, nothing is touched.
        if (Map == null || Conquest.ConquestInfoDB is not ConquestInfoDB info)
            return;
        mapName.Text = Word(eventExcel.EvnetMapNameLocalize);
        dropdownStepLabel.Text = NameOfStep(CurrentViewingStep);
        // Steps count from 0: with three of them, the way back is hidden at 0 and the way on at 2.
        previousStep.SceneObject.SetActive(CurrentViewingStep > 0);
        nextStep.SceneObject.SetActive(CurrentViewingStep < StepCount - 1);
        challengeButton.SceneObject.SetActive(StepsOf(StageDifficulty.VeryHard) > 0);
        challengeButton.label!.Text = WordOfChallenge();
        // Tiles and boxes are counted for the step in view only, and the goal below is told what
        // is left of both.
        var (taken, tiles) = Map.GetConquestedAndTotalTileCount(CurrentViewingStep);
        var (found, boxes) = Map.GetObtainedAndTotalObjectCount(seasonInfo.EventContentId, CurrentViewingStep);
        tileCount.Text = $"{LocalizeTile} {Share(taken, tiles)}";
        boxCount.Text = $"{LocalizeTreasureBox} {Share(found, boxes)}";
        conquestGoal.Text = GoalOf(CurrentViewingStep, tiles - taken, boxes - found);
        var hasSettlement = Data.TryGetCalculateRewardExcel(seasonInfo.EventContentId, out var settlement);
        calculateRoot.SetActive(hasSettlement && CurrentStageDifficulty != StageDifficulty.VeryHard);
        // The cast comes before the division, which would otherwise drop the fraction: 50 of 200
        // gives 0.25. 250 of 200 is held at 1, while the text beside it still says 250/200.
        calculateGauge.Value = hasSettlement ? Math.Min(1, (float)info.CalculateRewardConditionValue / settlement.CalculateConditionParcelAmount) : 0;
        calculateGaugeText.Text = hasSettlement ? Share(info.CalculateRewardConditionValue, settlement.CalculateConditionParcelAmount) : "";
        calculateHint.SceneObject.SetActive(CanCollect);
        // Only land of the step that is looked at answers a tap, and one that has just opened has none.
        calculateHint.Text = Word(taken > 0 ? "UI_Conquest_Collect" : "UI_Conquest_Collect_Elsewhere");
        // A full gauge shows on each tile that pays.
        ShowTags(calculateTags, HexaTileCalculateReward, CanCollect ? static tile => tile.Data.IsPlayerTerritory()
            && tile.Data.ConquestTileExcel.TileType != ConquestTileType.Start : null);
        // Where students can work, from afar. It lies before a guard's waist: above his head it would seem to mean the next tile, and at
        // his feet it would hide the level of the enemy in front. A coin takes its place.
        ShowTags(baseTags, HexaTileBase, IsMainStory ? null : tile => tile.Data.ConquestTileExcel.TileType == ConquestTileType.Base
            && !tile.IsFog && !(CanCollect && tile.Data.IsPlayerTerritory()));
        // Starts as null because the lookup is skipped when the season has no such events; the
        // gauge is then left as it is, below a hidden root.
        ConquestUnexpectedEventExcelData? surprise = null;
        suddenEventRoot.SetActive(eventExcel.UseUnexpectedEvent && Data.TryGetUnexpectedEnemyExcel(seasonInfo.EventContentId, out surprise));
        if (surprise != null)
        {
            suddenEventGauge.Value = (float)info.EventGauge / surprise.ConditionAmount;
            // Tomorrow is named only when the gauge is full and the day's limit is reached. A full
            // gauge with spawns left still shows its numbers.
            suddenEventGaugeText.Text = info.EventGauge >= surprise.ConditionAmount && info.EventSpawnCount >= surprise.DailyLimitCount
                ? ScreenLooks.Localize("UI_Conquest_Surprise_Tomorrow") : Share(info.EventGauge, surprise.ConditionAmount);
            RefreshMaterialUI(new(surprise.ConditionType, surprise.ConditionUniqueId, surprise.ConditionAmount));
        }
        RefreshLock();
        RefreshErosion();
        // A tag may have been destroyed since it was added, and AddTagUI clears such entries only
        // when the next one is made.
        foreach (var tag in tagList)
            if (tag != null)
                tag.Refresh(Map);
    }

    /// <summary>How much there is of the item that fills the gauge of surprises. Of money one knows already.</summary>
    public void RefreshMaterialUI(ParcelInfo materialParcel)
    {
        // For anything but an item the whole display is hidden, and icon and count keep their old
        // values.
        materialGaugeRoot.SetActive(materialParcel.Key.Type == ParcelType.Item);
        if (materialParcel.Key.Type != ParcelType.Item)
            return;
        UIService.SetItemSprite(materialIcon, materialParcel.Key.Id);
        materialCount.Text = $"{ZorvAccount.Instance.ItemInventory.GetCountSum(materialParcel.Key.Id)}";
    }

    /// <summary>
    /// Lays the tags over the tiles that isMeant picks, and over none if it is null. Tags are used
    /// again and only added when too few: with five tags and three tiles, the last two are given
    /// null.
    /// </summary>
    private void ShowTags(List<UIHexaTileCalculateReward> tags, UIHexaTileCalculateReward template, Predicate<ConquestTileVisual>? isMeant)
    {
        var tiles = isMeant == null ? [] : Map!.ConquestTileVisualList.FindAll(isMeant);
        // The list grows to the largest number needed so far and does not shrink.
        while (tags.Count < tiles.Count)
            tags.Add(SceneObject.Instantiate(template, TagRoot.Transform));
        for (var i = 0; i < tags.Count; i++)
            tags[i].SetData(i < tiles.Count ? tiles[i] : null, stage.Camera);
    }

    /// <summary>Until it opens, the button tells the day.</summary>
    private string WordOfChallenge()
    {
        // In the challenge the same button leads back, so no date is looked up.
        if (CurrentStageDifficulty == StageDifficulty.VeryHard)
            return Word("UI_Conquest_Challenge_Back");
        // The first challenge step decides the date for all of it.
        var opens = OpeningOf(StepRow(StageDifficulty.VeryHard, 0));
        return opens <= ServerClock.Now ? Word("UI_Conquest_Challenge")
            : ScreenLooks.Localize("UI_Conquest_Challenge_Date", opens.ToString("M/d", CultureInfo.InvariantCulture));
    }

    private DateTime OpeningOf(ConquestMapExcelData? step) => ConquestStepLock.OpeningOf(seasonInfo, step);

    /// <summary>What is still missing for the step that is looked at.</summary>
    private void RefreshLock()
    {
        // Hidden first, so that the lock of the step seen before does not stay on an open one.
        stepLockRoot.SceneObject.SetActive(false);
        // MaxOpenedStep is -1 when nothing is open, so even step 0 then shows its lock.
        if (CurrentViewingStep <= MaxOpenedStep)
            return;
        // The last value tells whether the boss before is beaten. Step 0 has none before it and
        // counts as done.
        stepLockRoot.Show(seasonInfo, CurrentViewingStep, StepRow(CurrentViewingStep), LocalizeStep,
            CurrentViewingStep == 0 || IsBossBeaten(CurrentViewingStep - 1));
    }

    public int NormalStepCount => StepsOf(StageDifficulty.Normal);

    /// <summary>
    /// Looks at the dot for all normal steps, but at the alarm only for the step in view.
    /// </summary>
    private void RefreshErosion()
    {
        var hasErosion = eventExcel.UseErosion && !IsMainStory;
        ErosionInfoButton.SceneObject.SetActive(hasErosion);
        // Hidden before any check, so it shows only if the conditions at the end hold this time.
        erosionAlarmDisplayBar.SceneObject.SetActive(false);
        if (!hasErosion)
            return;
        Conquest.RefreshConquestSummaryByConquestInfoDB(seasonInfo.EventContentId);
        // One normal step with news is enough, even while the challenge is in view.
        ErosionInfoButtonYellowDot.SetActive(Enumerable.Range(0, NormalStepCount).Any(Flood.HasNews));
        // The bar needs all three: normal difficulty, a flood that stands by for this step, and a
        // row that describes it.
        if (CurrentStageDifficulty == StageDifficulty.Normal && Flood.StateOf(CurrentViewingStep) == StepState.StandBy
            && Flood.WholeFloodOf(CurrentViewingStep) is ConquestErosionExcelData flood)
            erosionAlarmDisplayBar.Show(seasonInfo, CurrentViewingStep, flood, Conquest.ConquestInfoDB?.CumulatedConditionValue ?? 0, LocalizeStep,
                LocalizeSudden);
    }

    /// <summary>
    /// Finds the object by its id and then the tile it lies on. Only the picture goes; the entry in
    /// ConquestObjectDBs stays.
    /// </summary>
    public void DeleteConquestObjectVisual(long objectId)
    {
        if (Conquest.ConquestObjectDBs?.Find(thing => thing.ConquestObjectDBId == objectId) is ConquestEventObjectDB thing
            && Map?.Find(thing.TileUniqueId) is ConquestTileVisual tile && tile.ObjectVisual != null)
        {
            Destroy(tile.ObjectVisual);
            // Cleared so that a second call for the same object finds nothing to destroy.
            tile.ObjectVisual = null;
        }
    }
}
