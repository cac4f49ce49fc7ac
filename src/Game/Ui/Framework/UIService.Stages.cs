/*
 * Fills the star goals, reward cards and stage names of the stage screens, and holds a few rules
 * on shops, recruitment and skill icons. Goals come in two forms: three fixed ones for campaign
 * stages, set by SetStageStarAll and its helpers, and lists from a table row, which go through
 * SetMissions. A stage's rewards are counted by GetCampaignStageRewardPacelCardCount and drawn by
 * SetCampaignStageRewardParcelCards; the two apply the same conditions separately and have to be
 * changed together. Account data is read from ZorvAccount, tables from DataManager, and nothing is
 * stored here.
 */
namespace Zorv.Ui;

/// <summary>How stages, their star goals and their rewards are shown.</summary>
public static partial class UIService
{
    // Star goals of the campaign: cleared, wins of the highest rank, turns.

    public static void SetStageStarAll(ContentType contentType, long stageId, CampaignMissionDisplay clear, CampaignMissionDisplay winCount,
        CampaignMissionDisplay turn, CampaignStageHistoryDB? historyDB, CampaignMainStageSaveDB? saveData = null)
    {
        // These stages have goals of their own: victory, a time limit and everyone alive. They
        // need only the history, so stageId and saveData go unused. The limit is divided by 1000
        // for the text, so 120000 would be shown as 120.
        if (contentType is ContentType.CampaignExtraStage or ContentType.EventContentMainGroundStage)
        {
            // Comparing with true makes a missing history count as not achieved, here and in the
            // methods below.
            clear.SetData(Text("UI_TACTICRANK_VICTORY"), historyDB?.Star1Flag == true);
            winCount.SetData(Format("UI_TACTICRANK_TIMELIMIT", ConstData.CommonData.TacticRankClearTime / 1000),
                historyDB?.Star2Flag == true);
            turn.SetData(Text("UI_TACTICRANK_ALLALIVE"), historyDB?.Star3Flag == true);
            return;
        }
        SetStageStarClear(clear, historyDB);
        SetStageStarWinCount(contentType, stageId, winCount, historyDB, saveData);
        SetStageStarTurn(contentType, stageId, turn, historyDB, saveData);
    }

    public static void SetStageStarClear(CampaignMissionDisplay display, CampaignStageHistoryDB? historyDB) =>
        display.SetData(Text("CAMPAIGN_STARCONDITION_STAGECLEAR"), historyDB?.Star1Flag == true);

    public static void SetStageStarWinCount(ContentType contentType, long stageId, CampaignMissionDisplay display,
        CampaignStageHistoryDB? historyDB, CampaignMainStageSaveDB? saveData)
    {
        // A campaign stage without a row throws in StageRow, while an event stage without one
        // gives 0.
        var target = contentType switch
        {
            ContentType.CampaignMainStage or ContentType.CampaignSubStage => StageRow(stageId).StarConditionTacticRankSCount,
            ContentType.EventContentMainStage or ContentType.EventContentSubStage => EventStage(stageId)?.StarConditionSTacticRackCount
                ?? 0,
            ContentType.StoryStrategyStage => 0,
            _ => -1,
        };
        var isAchieved = historyDB?.Star2Flag == true;
        // With a stage in progress and the star not yet won, the text shows progress, such as
        // "2/3". Without a save, or once the star is won, it shows only the target, "3".
        display.SetData(Format("CAMPAIGN_STARCONDITION_ENEMY",
            saveData == null || isAchieved ? target : $"{saveData.TacticRankSCount}/{target}"), isAchieved);
        // Marks a goal that the running stage has met but the history doesn't hold yet: 3 wins of
        // 3 with Star2Flag unset. Without a save the comparison is false.
        display.ShowReached(!isAchieved && saveData?.TacticRankSCount >= target);
    }

    public static void SetStageStarTurn(ContentType contentType, long stageId, CampaignMissionDisplay display,
        CampaignStageHistoryDB? historyDB, CampaignMainStageSaveDB? saveData)
    {
        var target = contentType switch
        {
            ContentType.CampaignMainStage or ContentType.CampaignSubStage => StageRow(stageId).StarConditionTurnCount,
            ContentType.EventContentMainStage or ContentType.EventContentSubStage => EventStage(stageId)?.StarConditionTurnCount ?? -1,
            _ => -1,
        };
        var isAchieved = historyDB?.Star3Flag == true;
        // The last argument says that the turns are used up: with a target of 5, turn 5 is still
        // in time and turn 6 is not. It is worked out from the save alone, even if the star was
        // won before.
        display.SetData(Format("CAMPAIGN_STARCONDITION_TUNE", saveData == null || isAchieved ? target : $"{saveData.CurrentTurn}/{target}"),
            isAchieved, saveData != null && target < saveData.CurrentTurn);
    }

    /// <summary>
    /// Throws with the id in the message, where EventStage returns null and leaves the default to
    /// its caller.
    /// </summary>
    private static CampaignStageExcel StageRow(long stageId) =>
        DataManager.Need<CampaignData>().GetStage(stageId) ?? throw new DataException($"There is no campaign stage {stageId}.");

    private static EventContentStageInfo? EventStage(long stageId) =>
        DataManager.Need<EventContentData>().TryGetStageInfo(stageId, out var stage) ? stage : null;

    // Star goals that a row lists. Places beyond its goals stay empty.

    public static void SetWeekDungeonMissions(IReadOnlyList<CampaignMissionDisplay>? displays, WeekDungeonExcel row,
        WeekDungeonStageHistoryDB? historyDB) => SetMissions(displays, row.StarGoalLength, i =>
        (Format($"WeekDungeon_StarGoal_{row.StarGoal(i)}", row.StarGoalAmount(i)),
            WeekDungeonService.StarGoalAchieved(row.StarGoal(i), row.StarGoalAmount(i),
                WeekDungeonService.GetRecordCount(historyDB, row.StarGoal(i)), historyDB != null)));

    /// <summary>
    /// The texts use the WeekDungeon keys here too, so a change to those shows in both kinds of
    /// dungeon. A history with fewer flags than the row has goals counts the rest as not achieved.
    /// </summary>
    public static void SetSchoolDungeonMissions(IReadOnlyList<CampaignMissionDisplay>? displays, SchoolDungeonStageExcel row,
        SchoolDungeonStageHistoryDB? historyDB) => SetMissions(displays, row.StarGoalLength, i =>
        (Format($"WeekDungeon_StarGoal_{row.StarGoal(i)}", row.StarGoalAmount(i)), historyDB?.StarFlags.ElementAtOrDefault(i) == true));

    public static void SetEventContentStageMissions(IReadOnlyList<CampaignMissionDisplay>? displays, EventContentStageExcel row,
        CampaignStageHistoryDB? historyDB) => SetMissions(displays, row.StarGoalLength, i =>
        (Format($"WeekDungeon_StarGoal_{row.StarGoal(i)}", row.StarGoalAmount(i)), historyDB?.GetStarFlag(i) == true));

    /// <summary>
    /// Conquest has its own text keys, but the flags are read as for school dungeons.
    /// </summary>
    public static void SetConquestUnitMissions(IReadOnlyList<CampaignMissionDisplay>? displays, ConquestUnitExcel row,
        ConquestTileDB? tile) => SetMissions(displays, row.StarGoalLength, i =>
        (Format($"CONQUEST_STARGOAL_{row.StarGoal(i)}", row.StarGoalAmount(i)), tile?.StarFlags.ElementAtOrDefault(i) == true));

    /// <summary>
    /// Goes by the places on the screen, not by the goals: with 2 goals and 3 places the third is
    /// emptied, and with 4 goals the fourth isn't shown. Null displays do nothing.
    /// </summary>
    private static void SetMissions(IReadOnlyList<CampaignMissionDisplay>? displays, int goals,
        Func<int, (string Text, bool IsAchieved)> describe)
    {
        for (var i = 0; i < (displays?.Count ?? 0); i++)
        {
            // `describe` reads the row at i, so it is called only while i is below the number of
            // goals.
            var (text, isAchieved) = i < goals ? describe(i) : ("", false);
            displays![i].SetData(text, isAchieved);
        }
    }

    /// <summary>
    /// The same key as in the mission lists, but read with Text, so no amount is filled in.
    /// </summary>
    public static string GetWeekDungeonStarGoalText(StarGoalType goal) => Text($"WeekDungeon_StarGoal_{goal}");

    public static string GetConquestBattleStarGoalText(StarGoalType goal) => Text($"CONQUEST_STARGOAL_{goal}");

    // Names of dungeon stages.

    public static string GetWeekDungeonStageDifficultyNumber(WeekDungeonExcel row) => $"{row.Difficulty:D2}";

    /// <summary>
    /// Two digits, so difficulty 3 is "03" and 12 stays "12". The stage name below builds its text
    /// key from this, so the format has to match the keys.
    /// </summary>
    public static string GetSchoolDungeonStageDifficultyNumber(SchoolDungeonStageExcel row) => $"{row.Difficulty:D2}";

    public static string GetWeekDungeonStageName(WeekDungeonExcel row) =>
        Text($"WeekDungeon_{row.WeekDungeonType}_Stage{GetWeekDungeonStageDifficultyNumber(row)}");

    public static string GetSchoolDungeonStageName(SchoolDungeonStageExcel row) =>
        Text($"SchoolDungeon_{row.DungeonType}_Stage{GetSchoolDungeonStageDifficultyNumber(row)}");

    // Rewards of a campaign stage.

    private static RewardTag Shown(RewardTag tag) => tag == RewardTag.EventPermanentReward ? RewardTag.FirstClear : tag;

    /// <summary>
    /// Finds the map reward that can still be had, by the history of the stage's own kind: of its
    /// event, or of the campaign. Other kinds hand on a null history.
    /// </summary>
    private static ParcelInfo? StrategyReward(CampaignStageInfo stageInfo)
    {
        var account = ZorvAccount.Instance;
        var histories = stageInfo.ContentType switch
        {
            ContentType.EventContentMainStage =>
                account.EventContentInfo[(stageInfo as EventContentStageInfo)?.EventContentId ?? 0]?.StrategyObjectHistoryList,
            ContentType.CampaignMainStage => account.CampaignInfo.StrategyObjectHistoryDBs,
            _ => null,
        };
        return CampaignService.FindObtainableStrategyReward(histories, stageInfo.UniqueId);
    }

    /// <summary>
    /// Null for a stage that isn't of an event, so callers needn't check the kind first.
    /// </summary>
    private static ParcelInfo? BonusReward(CampaignStageInfo stageInfo, ParcelKeyPair key) =>
        stageInfo is EventContentStageInfo eventStage
        ? ZorvAccount.Instance.EventContentInfo.FindBonusReward(eventStage, key)?.BonusParcelInfo : null;

    /// <summary>
    /// Counts the cards a stage would need, whatever number the screen has. A map reward, a
    /// first-clear reward not yet taken, a three-star reward already taken and an event reward with
    /// a bonus make 1 + 1 + 0 + 2 = 4.
    /// </summary>
    public static int GetCampaignStageRewardPacelCardCount(CampaignStageInfo stageInfo, CampaignStageHistoryDB? stageHistory)
    {
        var count = StrategyReward(stageInfo) == null ? 0 : 1;
        foreach (var (parcel, tag) in stageInfo.DisplayReward ?? [])
        {
            // && binds tighter than ||, so these are two separate cases: a first-clear reward that
            // was received, permanent event rewards included, or a three-star reward with 3 stars
            // on record. Without a history neither is taken.
            var isTaken = Shown(tag) == RewardTag.FirstClear && stageHistory?.FirstClearRewardReceive != null || tag == RewardTag.ThreeStar
                && stageHistory?.BestStarRecord > 2;
            count += (isTaken ? 0 : 1) + (tag == RewardTag.Event && BonusReward(stageInfo, parcel.Key) != null ? 1 : 0);
        }
        return count;
    }

    public static void SetCampaignStageRewardParcelCards(UISmallParcelCard[]? parcelCards, CampaignStageInfo stageInfo,
        CampaignStageHistoryDB? historyDB)
    {
        if (parcelCards is not { Length: > 0 })
            return;
        var rewards = (stageInfo.DisplayReward ?? []).Select(static reward => (reward.Parcel, Tag: Shown(reward.Tag)));
        // Only whether there is a map reward matters here; the card shows StrategyRewardItem with
        // an amount of 1, not the reward that was found.
        if (StrategyReward(stageInfo) != null)
            rewards = rewards.Prepend((new ParcelInfo(ParcelType.Item, StrategyRewardItem, 1), RewardTag.StrategyObject));
        // The sort comes before Take, so if there are too few cards the rewards last in priority
        // are dropped. OrderBy is stable and keeps rewards of equal priority in their given order.
        var shown = rewards.OrderBy(static reward => UIParcelCardRewardTag.GetPriority(reward.Tag))
            .Where(reward => reward.Tag != RewardTag.FirstClear || historyDB?.FirstClearRewardReceive == null)
            .Where(reward => reward.Tag != RewardTag.ThreeStar || historyDB == null || historyDB.BestStarRecord < 3)
            .Take(parcelCards.Length).ToList();
        // FindAll makes a new list, so `shown` can grow inside the loop. Bonuses go to the end,
        // after the cut: with 4 cards and 3 rewards a bonus takes the fourth card, with 4 rewards
        // it has no card left.
        foreach (var (parcel, _) in shown.FindAll(static reward => reward.Tag == RewardTag.Event))
            if (BonusReward(stageInfo, parcel.Key) is ParcelInfo bonus)
                shown.Add((bonus, RewardTag.EventBonus));
        for (var i = 0; i < parcelCards.Length; i++)
        {
            // Cards beyond the rewards are hidden, so that none keeps what it showed for another
            // stage.
            Utility.SetActive(parcelCards[i], i < shown.Count);
            if (i >= shown.Count)
                continue;
            parcelCards[i].Init(shown[i].Parcel, shown[i].Tag);
            // Only a reward that isn't certain shows its chance.
            if (shown[i].Parcel.Probability != BasisPoint.One)
                parcelCards[i].ParcelCardRewardTag?.ShowChance(shown[i].Tag);
        }
    }

    /// <summary>Stands for whatever lies on the map.</summary>
    private const long StrategyRewardItem = 90000;

    // Rules that several screens share.

    /// <summary>A day.</summary>
    public static long GetHardTotalPlayCounts(ContentType contentType) =>
        contentType is ContentType.EventContentMainGroundStage or ContentType.EventContentMainStage
        ? ConstData.EventData.EventContentHardStageCount : ConstData.CommonData.HardStageCount;

    /// <summary>
    /// Categories that have no currency of their own here give Invalid, which callers have to
    /// expect.
    /// </summary>
    public static CurrencyTypes GetCurrencyTypesByShopCategory(ShopCategoryType category) => category switch
    {
        ShopCategoryType.Ap => CurrencyTypes.ActionPoint,
        ShopCategoryType.ChaserTicket => CurrencyTypes.ChaserTotalTicket,
        ShopCategoryType.SchoolDungeonTicket => CurrencyTypes.SchoolDungeonTotalTicket,
        ShopCategoryType.AcademyTicket => CurrencyTypes.AcademyTicket,
        _ => CurrencyTypes.Invalid,
    };

    /// <summary>
    /// When no memories call the student, the pattern doesn't match and the answer is false. An
    /// item that isn't in the inventory counts as 0; having exactly the amount is enough, so 30 of
    /// 30 gives true.
    /// </summary>
    public static bool IsCanGainCharacterBySecretStone(long UniqueId) =>
        MemoriesToCall(UniqueId) is (long item, long amount)
        && (ZorvAccount.Instance.ItemInventory.FindItem(item)?.StackCount ?? 0) >= amount;

    /// <summary>Which memories call a student, and how many; null when none do.</summary>
    public static (long ItemId, long Amount)? MemoriesToCall(long uniqueId) =>
        DataManager.Need<CharacterData>().TryGetCharacterData(uniqueId, out var row) && row.CombineRecipeId != 0
        && row.ProductionStep == ProductionStep.Release
        && DataManager.Need<RecipeData>().TryGetRecipeIngredientExcel(row.CombineRecipeId, out var recipe)
        ? (recipe.IngredientId(0), recipe.IngredientAmount(0)) : null;

    /// <summary>The server's own dates go before those of the table. What is for newcomers ends with their time.</summary>
    public static List<ShopRecruitExcel> GetActiveGachaList(bool isAscending = true)
    {
        // The time is read once, so that all rows are judged at the same moment even though the
        // query runs only at the return. Both ends of a server record's period count as open. A
        // newcomers' row is left out while there is no account record.
        var (now, shop) = (ServerClock.Now, DataManager.Need<ShopData>());
        var open = shop.GetGachaCategoryTypeListAll()
            .Where(row => GachaService.FindShopRecruitDB(row.Id, out var record) ? record.SalesStartDate <= now
                && now <= record.SalesEndDate : shop.IsShopRecruitOpen(row.Id, now))
            .Where(row => !row.IsNewbie || ZorvAccount.Instance.AccountInfo.AccountDB is AccountDB account
                && NewbieContentService.CanUseNewbieGachaToken(now, account));
        // Both sorts are stable: rows with the same DisplayOrder keep the table's order in either
        // direction.
        return [.. isAscending ? open.OrderBy(static row => row.DisplayOrder) : open.OrderByDescending(static row => row.DisplayOrder)];
    }

    /// <summary>
    /// The ranges compare the numbers behind the enum, both ends included, so a slot added between
    /// two ends takes on that group's setting. Slots outside the five groups show their icon.
    /// </summary>
    public static bool ShowSkillSlotBuffIcon(SkillSlot slot) => slot switch
    {
        >= SkillSlot.ExSkill01 and <= SkillSlot.ExSkill10 => ConstData.CombatData.ShowBufficonEXSkill,
        >= SkillSlot.Passive01 and <= SkillSlot.Passive10 => ConstData.CombatData.ShowBufficonPassiveSkill,
        >= SkillSlot.ExtraPassive01 and <= SkillSlot.ExtraPassive10 => ConstData.CombatData.ShowBufficonExtraPassiveSkill,
        >= SkillSlot.LeaderSkill01 and <= SkillSlot.LeaderSkill10 => ConstData.CombatData.ShowBufficonLeaderSkill,
        >= SkillSlot.GroundPassive01 and <= SkillSlot.GroundPassive10 => ConstData.CombatData.ShowBufficonGroundPassiveSkill,
        _ => true,
    };

    /// <summary>
    /// A group id with "Formation" in it, in exactly that case, hides the icon whatever the slot's
    /// setting says; other effects go by their slot.
    /// </summary>
    public static bool ShowSkillSlotBuffIcon(StatChangeEffect effect) =>
        !effect.GroupId.Contains("Formation", StringComparison.Ordinal) && ShowSkillSlotBuffIcon(effect.SkillSlot);

    public static bool ShowSkillSlotBuffIcon(DotAbility ability) => ShowSkillSlotBuffIcon(ability.SkillSlot);

    /// <summary>
    /// Only grades 2, 4 and 5 have a slot; the others, 3 among them, give None.
    /// </summary>
    public static SkillSlot GetWeaponSkillSlotFromStarGrade(int starGrade) => starGrade switch
    {
        2 => SkillSlot.Passive01,
        4 => SkillSlot.ExtraPassive01,
        5 => SkillSlot.PublicSkill01,
        _ => SkillSlot.None,
    };
}
