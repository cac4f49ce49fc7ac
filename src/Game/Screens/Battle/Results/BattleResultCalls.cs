/*
 * Chooses the network task that reports a finished battle and sends it. Send decides by battle
 * type, hands campaign and event battles to TellStage and conquest battles to TellConquest, and
 * all of them end in Tell, which attaches the refusal handler and the continuation. The result
 * says whether a task was sent. On false `ended` is not called, so the caller has to go on by
 * itself.
 */
namespace Zorv.Screens;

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
                Tell(new CampaignTutorialResultNetworkTask { Summary = summary });
                return true;
            case BattleTypes.Adventure or BattleTypes.EventContent:
                // The battle type alone doesn't settle the call here: the same type covers main,
                // sub and tutorial stages, so the stage's content type decides.
                return TellStage();
            case BattleTypes.WeekDungeonChaserA or BattleTypes.WeekDungeonBlood or BattleTypes.WeekDungeonChaserB
                or BattleTypes.WeekDungeonChaserC or BattleTypes.WeekDungeonFindGift:
                Tell(new WeekDungeonBattleResultNetworkTask { BattleSummary = summary });
                return true;
            case BattleTypes.SchoolDungeonA or BattleTypes.SchoolDungeonB or BattleTypes.SchoolDungeonC:
                Tell(new SchoolDungeonBattleResultNetworkTask { BattleSummary = summary });
                return true;
            case BattleTypes.Conquest:
                return TellConquest();
            default:
                return false;
        }

        bool TellStage()
        {
            // Stays 0 for a stage outside an event; only the event tasks below use it.
            var eventId = (stage as EventContentStageInfo)?.EventContentId ?? 0;
            switch (stage?.ContentType)
            {
                case ContentType.CampaignMainStage:
                    // The skill card hand travels only with the tactic results of campaign, event
                    // and story strategy stages; the other tasks carry the summary alone.
                    Tell(new CampaignTacticResultNetworkTask { Summary = summary, Hand = hand });
                    return true;
                case ContentType.CampaignSubStage or ContentType.CampaignExtraStage:
                    Tell(new CampaignSubStageResultNetworkTask { Summary = summary });
                    return true;
                case ContentType.CampaignTutorialStage:
                    Tell(new CampaignTutorialResultNetworkTask { Summary = summary });
                    return true;
                case ContentType.EventContentMainStage:
                    Tell(new EventContentTacticResultNetworkTask { EventContentId = eventId, Summary = summary, Hand = hand });
                    return true;
                case ContentType.EventContentSubStage:
                    Tell(new EventContentSubStageResultNetworkTask { EventContentId = eventId, Summary = summary });
                    return true;
                case ContentType.EventContentMainGroundStage:
                    Tell(new EventContentMainGroundStageResultNetworkTask { EventContentId = eventId, Summary = summary });
                    return true;
                case ContentType.StoryStrategyStage:
                    Tell(new ScenarioTacticResultNetworkTask { Summary = summary, Hand = hand });
                    return true;
                // A null stage ends here too, because its content type is then null and matches no
                // case.
                default:
                    return false;
            }
        }

        bool TellConquest()
        {
            // The save names the event, tile or object that was fought over. Without it no task
            // can be filled, so nothing is sent.
            if (ZorvAccount.Instance.ConquestContentObject.ConquestStageSaveDB is not ConquestStageSaveDB save)
                return false;
            // The kind of enemy decides what the battle was about. A stage id without a unit row
            // counts as None and is reported below as the conquest of a tile.
            var enemy = DataManager.Need<ConquestData>().TryGetUnitExcel(summary.StageId, out var unit) ? unit.EnemyType
                : ConquestEnemyType.None;
            switch (enemy)
            {
                case ConquestEnemyType.UnexpectedEvent:
                    // Unexpected events and erosions are objects on the map and are named by their
                    // own id, not by difficulty and tile as in the default case. A save without
                    // such an id sends 0.
                    Tell(new ConquestEventObjectBattleResultNetworkTask
                    {
                        EventContentId = save.EventContentId,
                        ConquestObjectDBId = save.ConquestEventObjectDBId ?? 0,
                        BattleSummary = summary,
                    });
                    break;
                case ConquestEnemyType.IndividualErosion or ConquestEnemyType.MassErosion:
                    Tell(new ConquestErosionBattleResultNetworkTask
                    {
                        EventContentId = save.EventContentId,
                        ConquestObjectDBId = save.ConquestEventObjectDBId ?? 0,
                        BattleSummary = summary,
                    });
                    break;
                default:
                    // The event's season picks between the two conquest calls, which carry the
                    // same fields. If no season matches the save's event, the comparison with null
                    // is false and the ordinary call is used.
                    if (DataManager.Need<EventContentData>().SeasonInfos.FirstOrDefault(season =>
                        season.EventContentId == save.EventContentId)?.EventContentReleaseType == EventContentReleaseType.MainStory)
                        Tell(new ConquestMainStoryConquerWithBattleResultNetworkTask
                        {
                            EventContentId = save.EventContentId,
                            Difficulty = save.Difficulty,
                            TileUniqueId = save.TileUniqueId,
                            BattleSummary = summary,
                        });
                    else
                        Tell(new ConquestConquerWithBattleResultNetworkTask
                        {
                            EventContentId = save.EventContentId,
                            Difficulty = save.Difficulty,
                            TileUniqueId = save.TileUniqueId,
                            BattleSummary = summary,
                        });
                    break;
            }
            return true;
        }

        void Tell(SessionTask task)
        {
            // Has to be attached before sending, so that the handler is in place when an error
            // arrives. UIBattleEnd's handler returns true only for the one error code it deals
            // with itself.
            task.CustomWebAPIErrorAction.Add(refused);
            // The answer is dropped here; its content reaches the screens through
            // BattleResultAnswer.Hear.
            NetworkTaskManager.Send(task, _ => ended());
        }
    }
}
