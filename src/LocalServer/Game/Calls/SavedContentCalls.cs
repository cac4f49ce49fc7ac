/*
 * Tells the client of a battle that the stage book still holds as entered, and lets the player
 * give it up. Asking changes nothing here and gets an empty answer when no open battle is found;
 * giving up goes through StageBattles.
 */
namespace Zorv.LocalServer;

/// <summary>A battle that was entered and never told: it can go on, or be given up.</summary>
internal static class SavedContentCalls
{
    public static void Register(GameServer server)
    {
        // The season is looked up by the saved stage. A stage that belongs to no season leaves
        // EventContentChangeDB null, and the save is still valid.
        server.On<ContentSaveGetRequest, ContentSaveGetResponse>(static (call, _) => call.Read(Books.Stages).Entered is ContentSaveDB save
            && StageBattles.IsOpen(call, save)
            ? new()
            {
                HasValidData = true,
                ContentSaveDB = save,
                EventContentChangeDB = EventContentService.TryGetSeasonInfoByStageId(save.StageUniqueId, out var season)
                    ? EventChanges.Find(call, season) : null,
            } : new());
        server.On<ContentSaveDiscardRequest, ContentSaveDiscardResponse>(static (call, request) =>
        {
            // Type and stage must both match the entered battle, so a request that speaks of
            // another one can't end the battle that is open now.
            if (call.Read(Books.Stages).Entered is not ContentSaveDB save || save.ContentType != request.ContentType
                || save.StageUniqueId != request.StageUniqueId)
                throw new GameError(WebAPIErrorCode.ContentSaveDBNotFound, "No such battle is open.");
            StageBattles.GiveUp(call);
            return new();
        });
    }
}
