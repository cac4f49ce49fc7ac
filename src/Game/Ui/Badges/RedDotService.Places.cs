/*
 * Answers whether a badge should light for the workshop, the cafe, dungeons, stories and campaign
 * stages, by reading the player's account, the data tables and what the client has saved. The
 * checks keep no state between calls, so a badge is as fresh as the last call. Small checks feed
 * the wider ones: the lobby's craft and cafe dots are ORs over them, and the craft check mark
 * gives way to the craft red dot. Missing account lists or snapshots count as nothing to show.
 */
namespace Zorv.Ui;

/// <summary>Places where something has finished, waits or can be spent.</summary>
public static partial class RedDotService
{
    private const int FreeCraftSlots = 3;

    private static DateTime Now => ServerClock.Now;

    // The workshop.

    public static bool IsNormalCraftRedDotOn() =>
        Account.CraftObject.CraftInfos?.Exists(static craft => craft.GetState(Now) == CraftState.Complete) == true;

    /// <summary>
    /// With no list loaded, the comparison with true turns null into false. The same form guards
    /// the normal crafts.
    /// </summary>
    public static bool IsShiftingCraftRedDotOn() =>
        Account.CraftObject.ShiftingCraftInfos?.Exists(static craft => craft.IsComplete(Now)) == true;

    public static bool IsLobbyCraftRedDotOn() => IsNormalCraftRedDotOn() || IsShiftingCraftRedDotOn();

    /// <summary>Recipes that the player hasn't been told of.</summary>
    public static IEnumerable<ShiftingCraftRecipeExcelInfo> NewShiftingCrafts()
    {
        // Without the table, or with the content reported as not open, the result is empty rather
        // than null, so callers can enumerate it at once.
        if (DataManager.Get<CraftData>() is not CraftData crafts
            || Account.OpenCondition.Check(OpenConditionContent.ShiftingCraft) is { Condition: not OpenCondition.Open })
            return [];
        // The saved id is a high-water mark, read at the call, while the filter runs on
        // enumeration. With 12 saved, recipe 12 counts as told and 13 as new.
        var known = ClientSaveDataRepository.Instance.Get<NewShiftingCraftItemNotification>().NotificationId;
        return crafts.GetShiftingCraftRecipeExcelInfoList().Where(recipe => recipe.NotificationId > known)
            .OrderBy(static recipe => recipe.DisplayOrder);
    }

    /// <summary>There is room to craft something.</summary>
    public static bool IsLobbyCraftCheckMarkOn() => !IsLobbyCraftRedDotOn() && !(Account.CraftObject.CraftInfos?.Count >= FreeCraftSlots);

    // The cafe.

    public static bool IsLobbyCafeReddotOn() => CanCafeRankUp() || CanCafeStudentRedDot() || CanCafeCurrencyRedDot();

    /// <summary>
    /// The next rank must exist, but the cost stands in the row of the present one: at rank 3, row
    /// 4 has to be there and the recipe of row 3 is what must be affordable. At the top rank the
    /// answer is therefore false.
    /// </summary>
    public static bool CanCafeRankUp() => Account.CafeInfo.myCafeCache is CafeDB cafe && DataManager.Need<CafeData>() is var table
        && table.TryGetCafeRank(cafe.CafeRank + 1, out _) && table.TryGetCafeRank(cafe.CafeRank, out var rank)
        && Account.CanConsumeItem(rank.RecipeId);

    /// <summary>Somebody can be touched, or invited. Visitors of yesterday don't count.</summary>
    public static bool CanCafeStudentRedDot()
    {
        if (Account.CafeInfo.myCafeCache is not CafeDB cafe)
            return false;
        var now = Now;
        // A due invitation is enough by itself. Visitors are looked at only when the cafe needs no
        // sync, and count only if the player owns the same character.
        return CafeService.GetNextSummonTime(cafe) <= now || (!Account.CafeInfo.NeedSync && cafe.CafeVisitCharacterDBs.Values.Any(visitor =>
            CafeService.CanInteract(now, visitor.LastInteractTime)
            && Account.CharacterInventory.HasObjectWithSameUniqueId(visitor.UniqueId)));
    }

    /// <summary>The till is full.</summary>
    public static bool CanCafeCurrencyRedDot() => Account.CafeInfo.GetCurrentCurrencyRatio() >= 1;

    // Dungeons.

    public static bool AnyCurrency(CurrencyTypes currencyTypes) =>
        Account.CurrentCurrencySnapshot?.CurrencyValues.GetValueOrDefault(currencyTypes) > 0;

    /// <summary>Whatever goes wrong with the record of a race is no reason to act.</summary>
    public static bool ShowTimeAttackRedDot()
    {
        try
        {
            // An open room that still has time left doesn't settle it; HasPrevious is then asked
            // as well.
            return Account.TimeAttackObject.GetOpenedRoom()?.IsTimeOut(Now) == true || Account.TimeAttackObject.HasPrevious;
        }
        catch (Exception error)
        {
            Log.Warning($"The race against the clock can't tell its state: {error.Message}");
            return false;
        }
    }

    public static bool ShowTimeAttackYellowDot() => Account.OpenCondition.IsAvailable(OpenConditionContent.TimeAttackDungeon)
        && TimeAttackDungeonObject.IsSeasonOpen() && AnyCurrency(CurrencyTypes.TimeAttackDungeonTicket);

    public static bool ShowChaserYellowDot() =>
        Account.OpenCondition.IsAvailable(OpenConditionContent.WeekDungeon_Chase)
        && Account.GetCurrentCurrency(CurrencyTypes.ChaserTotalTicket) > 0;

    public static bool ShowSchooldungeonYellowDot() =>
        Account.OpenCondition.IsAvailable(OpenConditionContent.SchoolDungeon)
        && Account.GetCurrentCurrency(CurrencyTypes.SchoolDungeonTotalTicket) > 0;

    // Stories and stages.

    public static bool ShowStoryYellowDot() =>
        AnyNewStory(ScenarioModeTypes.Main) || AnyNewStory(ScenarioModeTypes.Sub) || AnyNewStory(ScenarioModeTypes.Mini);

    public static bool AnyNewStory(ScenarioModeTypes type) => AnyNewStory(DataManager.Need<ScenarioModeData>().GetExcels(type) ?? []);

    public static bool AnyNewStory(IEnumerable<ScenarioModeExcel> excelList) =>
        excelList.Any(static row => !Account.ScenarioHistory.Cleared(row.ModeId) && Account.CanWatchScenarioMode(row));

    public static bool ShowCampaignAllExtraStagesYellowDot() =>
        CampaignService.GetOpenChapters(DataManager.Need<CampaignData>().ChapterUniqueIds, Account.CampaignInfo.StageHistoryDBs)
        .Any(ShowCampaignExtraStageYellowDot);

    /// <summary>A chapter that is won has stages more, until one was shown or played.</summary>
    public static bool ShowCampaignExtraStageYellowDot(CampaignChapterInfo chapterInfo)
    {
        if (!CampaignService.IsClearedChapter(chapterInfo, Account.CampaignInfo.StageHistoryDBs, StageDifficulty.Normal))
            return false;
        var shown = ClientSaveDataRepository.Instance.Get<OpenedCondition>();
        // One stage with neither a saved key nor a history lights the dot, so it goes out when the
        // last of them has one. Stage 101 is looked up as "CampaignStageClear_101", which must
        // stay equal to the key that gets saved.
        return chapterInfo.NormalExtraStageUniqueIds.Any(stage => !shown.Contains($"CampaignStageClear_{stage}")
            && Account.CampaignInfo.GetHistory(stage) == null);
    }
}
