/*
 * Finds the character record for a fighter by first settling whether the stage lends its team. The
 * stage's own table decides for four battle types, and the caller's fixedEchelonId for the rest or
 * when a guarded lookup fails.
 */
namespace Zorv.Screens;

/// <summary>The record behind a fighter of the player's team: her own, one that the stage lends, or a clubmate's.</summary>
internal static class BattleMembers
{
    private static ZorvAccount Account => ZorvAccount.Instance;

    public static CharacterObject? Find(BattleTypes type, long stageId, long fixedEchelonId, long serverId, long characterId, bool isMain)
    {
        var lent = type switch
        {
            BattleTypes.ScenarioMode when DataManager.Need<ScenarioModeData>().TryGetModeExcel(stageId, out var episode) =>
                episode.FixedEchelonId,
            BattleTypes.TutorialAdventure => DataManager.Need<CampaignData>().GetStage(stageId)?.FixedEchelonId ?? 0,
            BattleTypes.Conquest when DataManager.Need<ConquestData>().TryGetUnitExcel(stageId, out var unit) => unit.FixedEchelonId,
            BattleTypes.WorldRaid when DataManager.Need<WorldRaidData>().TryGetStageInfo(stageId, out var raid) => raid.FixedEchelonId,
            _ => fixedEchelonId,
        };
        // A lent fighter is found by character id, in the main or support half of her echelon.
        // Otherwise the server id counts, first among the player's own characters, then among the
        // clan's assists; the result may be null.
        if (lent > 0)
            return isMain ? Account.FixedEchelonSetting.FindMainCharacterObject(lent, characterId)
                : Account.FixedEchelonSetting.FindSupportCharacterObject(lent, characterId);
        return Account.CharacterInventory.Find(serverId) ?? Account.ClanAssistInventory.FindAssist(serverId);
    }
}
