/*
 * Answers list requests out of the player's books, which the handlers here read and don't change.
 * Most answers are a book handed over as it is; the open contents are worked out anew for each
 * request by checking the condition rows against account, stories, stages and cafe. Where nothing
 * is kept, the generic Empty registers a handler that ignores the request and sends a response
 * whose lists are present but empty. IsOpen is also there for other calls that must know whether a
 * content is unlocked.
 */
namespace Zorv.LocalServer;

/// <summary>
/// What the client only reads. The login gathers the answers of all list calls that are known here, so a new one joins it by itself.
/// </summary>
internal static class ListCalls
{
    public static void Register(GameServer server)
    {
        server.On<CharacterListRequest, CharacterListResponse>(static (call, _) => new()
        {
            CharacterDBs = call.Read(Books.Characters),
            TSSCharacterDBs = call.Read(Books.SupportUnits),
            WeaponDBs = call.Read(Books.Weapons),
        });
        server.On<CharacterGearListRequest, CharacterGearListResponse>(static (call, _) => new() { GearDBs = call.Read(Books.Gears) });
        server.On<EquipmentItemListRequest, EquipmentItemListResponse>(static (call, _) =>
            new() { EquipmentDBs = call.Read(Books.Equipment) });
        server.On<MemoryLobbyListRequest, MemoryLobbyListResponse>(static (call, _) =>
            new() { MemoryLobbyDBs = call.Read(Books.Memories) });
        server.On<EchelonListRequest, EchelonListResponse>(static (call, _) => new() { EchelonDBs = call.Read(Books.Echelons) });
        // Three of the lists are parts of the one stage book. The heal counts come from MapPlay,
        // which keeps the rules for them.
        server.On<CampaignListRequest, CampaignListResponse>(static (call, _) => new()
        {
            StageHistoryDBs = call.Read(Books.Stages).Histories,
            CampaignChapterClearRewardHistoryDBs = call.Read(Books.Stages).ChapterRewards,
            StrategyObjecthistoryDBs = call.Read(Books.Stages).Objects,
            DailyResetCountDB = MapPlay.HealsOfToday(call),
        });
        server.On<ScenarioListRequest, ScenarioListResponse>(static (call, _) => new()
        {
            ScenarioHistoryDBs = call.Read(Books.Stories).Histories,
            ScenarioGroupHistoryDBs = call.Read(Books.Stories).Groups,
        });
        // No book is read for this: the attachment is made on the spot and carries only the
        // account's id.
        server.On<AttachmentGetRequest, AttachmentGetResponse>(static (call, _) =>
            new() { AccountAttachmentDB = new() { AccountId = call.Account } });
        server.On<AttachmentEmblemListRequest, AttachmentEmblemListResponse>(static (call, _) =>
            new() { EmblemDBs = call.Read(Books.Emblems) });
        server.On<OpenConditionListRequest, OpenConditionListResponse>(static (call, _) =>
            new() { ConditionContents = OpenContents(call) });
        // The operator announces nothing of that kind here; a picture belongs to an event of that list.
        Empty<EventListRequest, EventListResponse>(server);
        server.On<EventImageRequest, EventImageResponse>(static (_, request) =>
            throw new GameError(WebAPIErrorCode.DataEntityNotFound, $"There is no event {request.EventId}."));
        Empty(server);
    }

    /// <summary>
    /// Goes row by row and sorts by the enum's value. A content without a row is therefore missing
    /// from this list, although the overload below calls it open; and that overload wants all rows
    /// of a content to be open, not just one.
    /// </summary>
    private static List<OpenConditionContent> OpenContents(ServerCall call) =>
        [.. DataManager.Need<OpenConditionData>().Conditions.Where(condition => IsOpen(call, condition))
            .Select(static condition => condition.ContentType).Order()];

    /// <summary>What no row locks is open.</summary>
    internal static bool IsOpen(ServerCall call, OpenConditionContent content) =>
        DataManager.Need<OpenConditionData>().Conditions.Where(condition => condition.ContentType == content)
            .All(condition => IsOpen(call, condition));

    /// <summary>
    /// Anything but Open counts as closed, whatever the reason; the detail that Check hands out is
    /// dropped.
    /// </summary>
    private static bool IsOpen(ServerCall call, OpenConditionDB condition) =>
        OpenConditionService.Check(condition, call.Read(Books.Account), call.Read(Books.Stories).Histories,
            call.Read(Books.Stages).Histories, call.Read(Books.Cafe), call.Now, out _) == OpenCondition.Open;

    /// <summary>Families that come with their screens: nothing has happened there yet.</summary>
    private static void Empty(GameServer server)
    {
        Empty<ContentLogUIOpenStatisticsRequest, ContentLogUIOpenStatisticsResponse>(server);
    }

    /// <summary>
    /// A new response is made inside the handler for each call, so no two answers share a list that
    /// one of them might change.
    /// </summary>
    private static void Empty<TRequest, TResponse>(GameServer server) where TRequest : RequestPacket,
        new() where TResponse : ResponsePacket, new() =>
        server.On<TRequest, TResponse>(static (_, _) => WithEmptyLists(new TResponse()));

    /// <summary>Clients go through these lists without asking whether there are any.</summary>
    private static T WithEmptyLists<T>(T answer) where T : ResponsePacket
    {
        // Only properties that the response type declares itself are filled, so those inherited
        // from ResponsePacket stay as they are. A List or Dictionary matches; a number, a string
        // or an array isn't a generic collection and is passed over. A property typed as an
        // interface such as IList<T> is passed over too. The type must have a constructor without
        // parameters, or CreateInstance throws.
        foreach (var list in typeof(T).GetProperties()
            .Where(static field => field.DeclaringType == typeof(T) && field.CanWrite && field.PropertyType.IsGenericType
                     && typeof(System.Collections.ICollection).IsAssignableFrom(field.PropertyType)))
            list.SetValue(answer, Activator.CreateInstance(list.PropertyType));
        return answer;
    }
}
