namespace Zorv.Ui;

/// <summary>Which call tells the server how a battle went. What was settled when the battle ended needs none.</summary>
internal static class BattleResultCalls
{
    /// <summary>False when there is nothing to tell. `ended` comes in any case, granted or refused.</summary>
    public static bool Send(BattleSummary summary, CampaignStageInfo? stage, SkillCardHand? hand, Func<ErrorPacket, bool> refused,
        Action ended)
    {
        switch (summary.BattleType)
        {
            case BattleTypes.TutorialAdventure:
                Tell<CampaignTutorialResultNetworkTask>(task => task.Summary = summary);
                return true;
            case BattleTypes.Adventure or BattleTypes.EventContent:
                return TellStage();
            case BattleTypes.WeekDungeonChaserA or BattleTypes.WeekDungeonBlood or BattleTypes.WeekDungeonChaserB
                or BattleTypes.WeekDungeonChaserC or BattleTypes.WeekDungeonFindGift:
                Tell<WeekDungeonBattleResultNetworkTask>(task => task.BattleSummary = summary);
                return true;
            case BattleTypes.SchoolDungeonA or BattleTypes.SchoolDungeonB or BattleTypes.SchoolDungeonC:
                Tell<SchoolDungeonBattleResultNetworkTask>(task => task.BattleSummary = summary);
                return true;
            case BattleTypes.Conquest:
                return TellConquest();
            default:
                return false;
        }

        bool TellStage()
        {
            var eventId = (stage as EventContentStageInfo)?.EventContentId ?? 0;
            switch (stage?.ContentType)
            {
                case ContentType.CampaignMainStage:
                    Tell<CampaignTacticResultNetworkTask>(task => (task.Summary, task.Hand) = (summary, hand));
                    return true;
                case ContentType.CampaignSubStage or ContentType.CampaignExtraStage:
                    Tell<CampaignSubStageResultNetworkTask>(task => task.Summary = summary);
                    return true;
                case ContentType.CampaignTutorialStage:
                    Tell<CampaignTutorialResultNetworkTask>(task => task.Summary = summary);
                    return true;
                case ContentType.EventContentMainStage:
                    Tell<EventContentTacticResultNetworkTask>(task =>
                    {
                        task.EventContentId = eventId;
                        task.Summary = summary;
                        task.Hand = hand;
                    });
                    return true;
                case ContentType.EventContentSubStage:
                    Tell<EventContentSubStageResultNetworkTask>(task => (task.EventContentId, task.Summary) = (eventId, summary));
                    return true;
                case ContentType.EventContentMainGroundStage:
                    Tell<EventContentMainGroundStageResultNetworkTask>(task => (task.EventContentId, task.Summary) = (eventId, summary));
                    return true;
                case ContentType.StoryStrategyStage:
                    Tell<ScenarioTacticResultNetworkTask>(task => (task.Summary, task.Hand) = (summary, hand));
                    return true;
                default:
                    return false;
            }
        }

        bool TellConquest()
        {
            if (ZorvAccount.Instance.ConquestContentObject.ConquestStageSaveDB is not ConquestStageSaveDB save)
                return false;
            var enemy = DataManager.Need<ConquestData>().TryGetUnitExcel(summary.StageId, out var unit) ? unit.EnemyType
                : ConquestEnemyType.None;
            switch (enemy)
            {
                case ConquestEnemyType.UnexpectedEvent:
                    Tell<ConquestEventObjectBattleResultNetworkTask>(task =>
                    {
                        task.EventContentId = save.EventContentId;
                        task.ConquestObjectDBId = save.ConquestEventObjectDBId ?? 0;
                        task.BattleSummary = summary;
                    });
                    break;
                case ConquestEnemyType.IndividualErosion or ConquestEnemyType.MassErosion:
                    Tell<ConquestErosionBattleResultNetworkTask>(task =>
                    {
                        task.EventContentId = save.EventContentId;
                        task.ConquestObjectDBId = save.ConquestEventObjectDBId ?? 0;
                        task.BattleSummary = summary;
                    });
                    break;
                default:
                    if (DataManager.Need<EventContentData>().SeasonInfos.FirstOrDefault(season =>
                        season.EventContentId == save.EventContentId)?.EventContentReleaseType == EventContentReleaseType.MainStory)
                        Tell<ConquestMainStoryConquerWithBattleResultNetworkTask>(task =>
                        {
                            task.EventContentId = save.EventContentId;
                            task.Difficulty = save.Difficulty;
                            task.TileUniqueId = save.TileUniqueId;
                            task.BattleSummary = summary;
                        });
                    else
                        Tell<ConquestConquerWithBattleResultNetworkTask>(task =>
                        {
                            task.EventContentId = save.EventContentId;
                            task.Difficulty = save.Difficulty;
                            task.TileUniqueId = save.TileUniqueId;
                            task.BattleSummary = summary;
                        });
                    break;
            }
            return true;
        }

        void Tell<T>(Action<T> fill) where T : SessionTask, new()
        {
            var task = NetworkTaskManager.CreateTask<T>();
            fill(task);
            task.CustomWebAPIErrorAction.Add(refused);
            NetworkTaskManager.Request(task, _ => ended());
        }
    }
}
