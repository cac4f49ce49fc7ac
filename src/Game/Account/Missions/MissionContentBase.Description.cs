/*
 * Builds the sentence that describes a mission by filling its localized text with values from the
 * tables. GetMissionDescription picks the text, GetArguments gathers the values by condition type,
 * and GetArgumentsOfEvents handles event content and whatever is left. The order and number of the
 * values are a contract with the placeholders in the localized texts. A null array means that a
 * table row is missing or the mission doesn't fit, and the text is then shown unfilled.
 */
using System.Globalization;
using static Zorv.Tables.MissionCompleteConditionType;

namespace Zorv.Accounts;

// The sentence that tells the player what to do.
public abstract partial class MissionContentBase
{
    /// <summary>A text whose arguments can't be found is shown as it is.</summary>
    public string GetMissionDescription()
    {
        // This type has a second text, under the key with the suffix "_And_Event", for while a
        // stage event is on.
        var text = Text(CompleteConditionType == Achieve_ClearCampaignStageCount && IsAnyEventOn() ? info.Description + "_And_Event"
            : info.Description ?? "");
        if (GetArguments() is not object[] arguments)
            return text;
        try
        {
            // Surplus arguments are ignored by Format, but a placeholder without one throws: "{2}"
            // with two arguments ends in the catch below.
            return string.Format(CultureInfo.CurrentCulture, text, arguments);
        }
        catch (FormatException)
        {
            return text;
        }
    }

    private static string Text(string key) => ScreenLooks.Localize(key);

    private static bool IsAnyEventOn()
    {
        var now = ServerClock.Now;
        // Runs to CloseTime, so a stage event in its extension no longer counts here.
        return DataManager.Need<EventContentData>().SeasonInfos.Any(season =>
            season.EventContentType == EventContentType.Stage && season.OpenTime <= now && now <= season.CloseTime);
    }

    private object[]? GetArguments()
    {
        // Falls back to the number of parameters when the table's count is 0. First and last are
        // the same value when there is one parameter, and 0 when there is none.
        var count = CompleteConditionCount;
        var first = Params.FirstOrDefault();
        var last = Params.LastOrDefault();
        switch (CompleteConditionType)
        {
            case Reset_GetFavorLevel or Reset_CharacterAtSpecificLevelCount or Reset_CharacterAtSpecificTranscendenceCount
                or Reset_CharacterAtSpecificSkillLevelCount or Reset_SpecificStarCharacterCount:
                return [first, count];
            case Reset_WeaponAtSpecificTranscendenceCount or Reset_WeaponAtSpecificLevelUpCount:
                // Takes the table's count without the fallback: a 0 is shown as 0, not as the
                // number of parameters.
                return [first, info.CompleteConditionCount];
            case Reset_ClearSpecificWeekDungeonCount or Reset_ClearSpecificChaserDungeonCount
                or Reset_ClearWeekDungeonTimeLimitFromSecond or Reset_ClearChaserDungeonTimeLimitFromSecond:
                return DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(first, out var weekDungeon)
                    ? [UIService.GetWeekDungeonStageName(weekDungeon), count] : null;
            case Reset_ClearSchoolDungeonTimeLimitFromSecond or Reset_ClearSpecificSchoolDungeonCount:
                return DataManager.Need<SchoolDungeonData>().TryGetDungeonExcel(first, out var schoolDungeon)
                    ? [UIService.GetSchoolDungeonStageName(schoolDungeon), count] : null;
            case Reset_JoinSpecificRaidCount or Reset_ClearRaidTimeLimitFromSecond:
                var raids = DataManager.Need<RaidData>();
                // The id is looked up among raid stages first, then among those of the eliminate
                // raid.
                return (raids.GetStage(ContentType.Raid, first) ?? raids.GetStage(ContentType.EliminateRaid, first)) is RaidStageInfo raid
                    ? [raid.Difficulty, count] : null;
            case Reset_ClearSpecificScenario:
                // Chapter and episode say it all, so no count is passed.
                return DataManager.Need<ScenarioModeData>().TryGetModeExcel(first, out var episode) ? [episode.ChapterId, episode.EpisodeId]
                    : null;
            case Reset_GetSpecificItemCount:
                // An item without a localized name still fills the sentence, with an empty name;
                // an unknown item leaves the whole text unfilled.
                return DataManager.Need<ItemData>().TryGetData(first, out var item)
                    ? [DataManager.Need<LocalizeEtcData>().GetName(item.LocalizeEtcId) ?? "", count] : null;
            case Reset_CompleteCampaignStageMinimumTurn or Reset_ClearCampaignStageTimeLimitFromSecond:
                return DataManager.Need<CampaignData>().GetStageInfo(first) is CampaignStageInfo limited
                    ? [limited.ChapterNumber, limited.StageNumber ?? "", limited.StageDifficulty, count] : null;
            case Reset_ClearSpecificCampaignStageCount:
                // Same values as the case above but without the count, so a text for this type
                // can't use "{3}".
                return DataManager.Need<CampaignData>().GetStageInfo(first) is CampaignStageInfo stage
                    ? [stage.ChapterNumber, stage.StageNumber ?? "", stage.StageDifficulty] : null;
            case Reset_LoginAtSpecificTime:
                // The parameter encodes a time of day, of which the hour alone is shown.
                return [TimeService.ParseTimeSpan(first).Hours];
            case Reset_ClearSpecificCharacterShooting:
                // The character's number is part of the text key: 3 looks up
                // UI_MINIGAMESHOOTING_CHARACTER_NAME_3.
                return [Text($"UI_MINIGAMESHOOTING_CHARACTER_NAME_{last}"), count];
            case Reset_ClearSpecificSectionShooting:
                // The stage is the second parameter and the section the third, so fewer than three
                // give null instead of an index error. The section is padded to two digits: 4
                // reads "04".
                return Params.Count >= 3 && MiniGameShootingData.Load().TryGetShootingStageInfo(Params[1], out var shooting)
                    ? [shooting.Difficulty, $"{Params[2]:D2}", count] : null;
            default:
                return GetArgumentsOfEvents(count, last);
        }
    }

    private object[]? GetArgumentsOfEvents(long count, long last)
    {
        // Here the last parameter names the target, where GetArguments mostly uses the first.
        switch (CompleteConditionType)
        {
            case Reset_EventClearSpecificCampaignStageCount or Reset_EventCompleteCampaignStageMinimumTurn
                or Reset_ClearEventStageTimeLimitFromSecond:
                var events = DataManager.Need<EventContentData>();
                // The difficulty is put in capitals to match the text keys, with the invariant
                // culture so that the player's language can't change the letters.
                return events.TryGetStageInfo(last, out var stage) && events.ContainType(stage.EventContentId, EventContentType.Stage)
                    ? [stage.StageNumber ?? "", Text("UIPOPUP_EVENT_PAUSE_TEXT_" + $"{stage.StageDifficulty}".ToUpperInvariant()), count]
                    : null;
            case Reset_GetSpecificScoreRhythm or Reset_GetComboCountRhythm or Reset_GetFullComboRhythm or Reset_GetFeverCountRhythm:
                var games = DataManager.Need<MiniGameData>();
                // Both the rhythm stage and its music must be found, since the song's name is the
                // first value.
                return games.TryGetMiniGameRhythm(last, out var rhythm)
                    && games.FindBgmInfo(rhythm.RhythmBgmId) is MiniGameRhythmBgmInfo music
                    ? [Text(music.Excel.BgmNameText), rhythm.IsSpecial ? "Special" : rhythm.StageDifficulty, count] : null;
            case Reset_JoinWorldRaidTypeNumber:
                return DataManager.Need<WorldRaidData>().TryGetGroupInfo(last, out var group) ? [group.GetWorldBossName(), count] : null;
            case Reset_ClearWorldRaidTimeLimitFromSecond:
                return DataManager.Need<WorldRaidData>().TryGetStageInfo(last, out var boss)
                    ? [boss.GetStageBossName(), UIService.GetWorldRaidDifficulty(boss.Difficulty), count] : null;
            case Reset_ConquerSpecificStepTileCount:
                // Steps are stored from 0 and shown from 1, so a parameter of 0 reads as step 1.
                return IsOfConquest ? [last + 1, count] : null;
            case Reset_ConquerSpecificStepTileAll or Reset_KillConquestBoss:
                return IsOfConquest ? [last + 1] : null;
            case Reset_UpgradeConquestBaseTileCount:
                // Unlike the steps above, this value is shown as stored.
                return IsOfConquest ? [last, count] : null;
            case Reset_ClearEventConquestTileTimeLimitFromSecond:
                return IsOfConquest && DataManager.Need<ConquestData>().GetConquestTileExcel(last) is ConquestTileExcel tile
                    ? [Text(tile.TileNameLocalize), count] : null;
            default:
                // Types without a case of their own get the count alone, which suits texts with
                // just "{0}".
                return [count];
        }
    }

    private bool IsOfConquest =>
        info is EventContentMissionInfo ofEvent
        && DataManager.Need<EventContentData>().ContainType(ofEvent.EventContentId, EventContentType.Stage);
}
