/*
 * Decides whether a season, boss or screen of the world raid is open to the player, and words what
 * is still missing. CheckOpenCondition answers for one condition, IsUIOpen for the conditions
 * listed for a screen; both look up the rows and the season and leave the judging to
 * CheckWorldRaidOpenCondition. That collects a met-or-not flag for each demand and, apart from the
 * flags, the lines to show, which GetLockMessage joins into one text. Nothing is kept between
 * calls: account, tables and clock are read anew.
 */
using System.Globalization;
using System.Text;

namespace Zorv.Accounts;

// What a season, a boss or a screen of the world raid asks for, and how the player is told what is missing.
public sealed partial class WorldRaidObject
{
    private const int MostLines = 3;

    /// <summary>`conditions` gets a line for whatever is missing; a boss that must fall first has none.</summary>
    public static OpenCondition CheckWorldRaidOpenCondition(WorldRaidSeasonInfo seasonInfo, WorldRaidConditionInfo conditionInfo,
        out List<string> conditions)
    {
        var (lines, demands, now) = (new List<string>(), new List<bool>(), ServerClock.Now);
        // DateTime.MinValue stands for no date, so such a row makes no demand here. The invariant
        // culture keeps the hour in the form 19:00 whatever language the device uses.
        if (conditionInfo.AfterWhenDate is var date && date != DateTime.MinValue)
            Demand(conditionInfo.IsDateReached(now), () => ScreenLooks.Localize("UI_Popup_EventContents_Stage_Open_Date_Text",
                date.Year, date.Month, date.Day, date.ToString("HH:mm", CultureInfo.InvariantCulture)));
        // An account at the row's level doesn't meet it yet: the player is told the first one that does.
        if (conditionInfo.AccountLevel > 0)
            Demand(conditionInfo.IsLevelReached(Account.AccountInfo.Level),
                () => ScreenLooks.Localize("OPEN_CONDITION_NOTICE_001", conditionInfo.AccountLevel + 1));
        foreach (var id in conditionInfo.CampaignStageIds)
            Demand(Account.CampaignInfo.IsClearedEver(id), () => StageText(id));
        // The bosses together make one demand. Its empty text counts in the result but adds no
        // line, so a player who lacks nothing else sees the heading alone.
        if (conditionInfo.RaidBossIds.Count > 0)
            Demand(Account.WorldRaidObject.IsAnotherBossCleared(seasonInfo, conditionInfo.RaidBossIds), static () => "");
        foreach (var id in conditionInfo.ScenarioModeIds)
            if (Account.ScenarioHistory.Cleared(id))
                demands.Add(true);
            else if (DataManager.Need<ScenarioModeData>().TryGetModeExcel(id, out var episode)
                && UIService.GetClearModeEpisodeText(DataManager.Need<LocalizeData>(), episode) is { Length: > 0 } text)
                Demand(false, () => text);
        conditions = lines;
        // The flags decide, not the lines: IsMet judges how they combine. Callers should therefore
        // go by the returned state and not by whether the list is empty.
        return conditionInfo.IsMet(demands) ? OpenCondition.Open : conditionInfo.HideWhenLocked ? OpenCondition.Hide : OpenCondition.Lock;

        // The text comes as a function, so the lookups behind it run for unmet demands alone.
        void Demand(bool isMet, Func<string> line)
        {
            demands.Add(isMet);
            if (!isMet && line() is { Length: > 0 } told)
                lines.Add(told);
        }
    }

    /// <summary>
    /// A stage that the tables lack gives an empty text; Demand then records the flag without a
    /// line.
    /// </summary>
    private static string StageText(long id)
    {
        var campaign = DataManager.Need<CampaignData>();
        if (campaign.GetStageInfo(id) is not CampaignStageInfo stage)
            return "";
        var difficulty = stage.StageDifficulty switch
        {
            StageDifficulty.Normal => ScreenLooks.Localize("CAMPAIGN_DIFFICULTY_NORMAL"),
            StageDifficulty.Hard => ScreenLooks.Localize("CAMPAIGN_DIFFICULTY_HARD"),
            StageDifficulty.VeryHard => nameof(StageDifficulty.VeryHard),
            _ => "",
        };
        return ScreenLooks.Localize("OPEN_CONDITION_NOTICE_002", difficulty, campaign.GetChapterInfo(stage.ChapterUniqueId)?.Order ?? 0,
            stage.StageNumber);
    }

    /// <summary>The first three; the last of them ends the text.</summary>
    private static string GetLockMessage(List<string> conditions)
    {
        // With five lines missing the text is the heading, an empty line and lines one to three,
        // with no line break at the end. With none it is the heading and one line break.
        var message = new StringBuilder(ScreenLooks.Localize("ScenarioModeOpenCondition_Message")).Append('\n');
        return conditions.Count == 0 ? message.ToString() : message.Append('\n').AppendJoin('\n', conditions.Take(MostLines)).ToString();
    }

    public (OpenCondition Condition, OpenConditionLockReason Reason) CheckOpenCondition(long seasonId, long conditionId, out string message)
    {
        message = "";
        // Id 0, or a condition or season that the tables lack, counts as open with an empty
        // message.
        if (conditionId == 0 || !DataManager.Need<OpenConditionData>().TryGetWorldRaidConditionInfo(conditionId, out var condition)
            || !Raids.TryGetSeasonInfo(seasonId, out var season))
            return (OpenCondition.Open, OpenConditionLockReason.None);
        var state = CheckWorldRaidOpenCondition(season, condition!, out var missing);
        if (state != OpenCondition.Open)
            message = GetLockMessage(missing);
        return (state, OpenConditionLockReason.None);
    }

    /// <summary>By the season that is shown, or that runs. Without one nothing is locked.</summary>
    public bool IsUIOpen(string uiName, out string lockMsg)
    {
        lockMsg = "";
        var table = DataManager.Get<OpenConditionData>();
        if (table?.TryGetWorldRaidLockUIConditionList(uiName, out var ids) != true || FindSeason() is not WorldRaidSeasonInfo season)
            return true;
        // All listed conditions must be open. The first that isn't gives the message and ends the
        // search, and Hide closes the screen just as Lock does.
        foreach (var id in ids!)
        {
            if (!table.TryGetWorldRaidConditionInfo(id, out var condition))
            {
                lockMsg = "NoWorldRaidCondition";
                return false;
            }
            if (CheckWorldRaidOpenCondition(season, condition!, out var missing) == OpenCondition.Open)
                continue;
            lockMsg = GetLockMessage(missing);
            return false;
        }
        return true;
    }

    /// <summary>The lobby's own, or else the one that runs.</summary>
    public WorldRaidSeasonInfo? FindSeason() => CurrentSeasonInfo
        ?? Raids.WorldRaidSeasonInfos.FirstOrDefault(static season => season.IsSeasonLivePeriod(ServerClock.Now));
}
