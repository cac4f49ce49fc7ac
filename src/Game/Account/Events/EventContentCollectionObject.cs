using System.Collections;

namespace Zorv.Accounts;

/// <summary>The pictures and keepsakes that the player has found in events.</summary>
public sealed class EventContentCollectionObject : IAccountPart
{
    private readonly OrderedDictionary<long, List<EventContentCollectionDB>> collectionListDict = [];

    /// <summary>New since they were last shown.</summary>
    private readonly Dictionary<long, List<EventContentCollectionDB>> addedCollectionListDict = [];

    /// <summary>Unlocked by missions; whether they are there is known when the event's list has come.</summary>
    private readonly Dictionary<long, List<long>> lazyCheckCollectionForMissionDict = [];

    /// <summary>The server was asked to grant them. It may say no, and must not be asked with every answer.</summary>
    private readonly HashSet<(long EventContentId, long CollectionId)> askedForMission = [];
    private readonly HashSet<long> eventsUnderWay = [];

    public void Initialize()
    {
        collectionListDict.Clear();
        addedCollectionListDict.Clear();
        askedForMission.Clear();
        eventsUnderWay.Clear();
    }

    public void Forget()
    {
        Initialize();
        lazyCheckCollectionForMissionDict.Clear();
    }

    public List<EventContentCollectionDB>? GetCollectionList(long eventContentId) => collectionListDict.GetValueOrDefault(eventContentId);

    public List<EventContentCollectionDB>? GetAddedCollectionList(long eventContentId) =>
        addedCollectionListDict.GetValueOrDefault(eventContentId);

    public void ClearAddedCollectionList(long eventContentId) => GetAddedCollectionList(eventContentId)?.Clear();

    // Asking for an event's list.

    /// <summary>Ends with the answer, whatever it is.</summary>
    public IEnumerator Co_RequestEventContentCollectionList(long eventContentId)
    {
        yield return new Answer(done => RequestList(eventContentId, done));
    }

    private void RequestList(long eventContentId, Action? done)
    {
        var isNew = collectionListDict.TryAdd(eventContentId, []);
        NetworkTaskManager.Send(new EventContentCollectionListNetworkTask { EventContentId = eventContentId }, task =>
        {
            // An empty list would pass for the answer.
            if (isNew && !task.IsAnswered && GetCollectionList(eventContentId) is { Count: 0 })
                collectionListDict.Remove(eventContentId);
            done?.Invoke();
        });
    }

    // What the server grants.

    /// <summary>
    /// `checkAdded` keeps what is new until a screen shows it. With the popup, the first new piece is shown at once; `moveToCollection`
    /// closes what stands before the collection.
    /// </summary>
    public void Sync(List<EventContentCollectionDB>? collectionList, bool checkAdded, bool showMoveUICollectionPopup,
        Action? moveToCollection = null)
    {
        if (collectionList == null)
            return;
        EventContentCollectionDB? first = null;
        foreach (var piece in collectionList)
        {
            collectionListDict.TryAdd(piece.EventContentId, []);
            if (!AddOnce(collectionListDict[piece.EventContentId], piece) || !checkAdded)
                continue;
            addedCollectionListDict.TryAdd(piece.EventContentId, []);
            var added = addedCollectionListDict[piece.EventContentId];
            if (added.Exists(known => known.UniqueId == piece.UniqueId))
                continue;
            first ??= piece;
            if (!showMoveUICollectionPopup)
                added.Add(piece);
        }
        foreach (var (eventId, ids) in lazyCheckCollectionForMissionDict.ToList())
            if (collectionListDict.ContainsKey(eventId))
            {
                lazyCheckCollectionForMissionDict.Remove(eventId);
                CheckCollectionFoMission(eventId, ids);
            }
        if (showMoveUICollectionPopup && first != null)
            ShowNew(first, moveToCollection);
    }

    private static bool AddOnce(List<EventContentCollectionDB> pieces, EventContentCollectionDB piece)
    {
        if (pieces.Exists(known => known.UniqueId == piece.UniqueId))
            return false;
        pieces.Add(piece);
        return true;
    }

    private void ShowNew(EventContentCollectionDB piece, Action? moveToCollection)
    {
        var events = DataManager.Need<EventContentData>();
        if (!events.TryGetSeasonInfo(piece.EventContentId, EventContentType.Collection, out var season)
            || season.ExtensionTime <= ServerClock.Now
            || !events.TryGetCollectionInfos(piece.EventContentId, out var infos)
            || infos.Find(info => info.Id == piece.UniqueId) is not EventContentCollectionInfo shown
            || !UIManager.IsBuilt(nameof(UIEventCGObjectPopup)))
            return;
        UIManager.Instance.StartRoutine(CoShowAfterRewards(shown, moveToCollection));
    }

    /// <summary>The same answer may bring rewards. Their window opens first, and would stand empty behind the picture.</summary>
    private IEnumerator CoShowAfterRewards(EventContentCollectionInfo shown, Action? moveToCollection)
    {
        do
            yield return null;
        while (!UIManager.CanInputLayer[InputLayer.UIOpen] || UIManager.Instance.IsOpened<UIRewardConfirm>()
            || UIManager.Instance.IsOpened<UIRewardPopup>());
        UIManager.Instance.OpenAsync<UIEventCGObjectPopup>(popup =>
        {
            popup.SetData(shown, moveToCollection);
            ClearAddedCollectionList(shown.EventContentId);
        });
    }

    /// <summary>Pieces that completed missions unlock are granted when they are asked for.</summary>
    public void CheckCollectionFoMission(long eventContentId, List<long> collectionForMissionIdList)
    {
        if (GetCollectionList(eventContentId) is not List<EventContentCollectionDB> owned)
        {
            lazyCheckCollectionForMissionDict[eventContentId] = [.. (lazyCheckCollectionForMissionDict.GetValueOrDefault(eventContentId)
                ?? []).Union(collectionForMissionIdList)];
            RequestList(eventContentId, null);
            return;
        }
        var missing = collectionForMissionIdList.FindAll(id => !owned.Exists(piece => piece.UniqueId == id)
            && !askedForMission.Contains((eventContentId, id)));
        if (missing.Count == 0 || !eventsUnderWay.Add(eventContentId))
            return;
        foreach (var id in missing)
            askedForMission.Add((eventContentId, id));
        NetworkTaskManager.Send(new EventContentCollectionForMissionNetworkTask { EventContentId = eventContentId }, task =>
        {
            eventsUnderWay.Remove(eventContentId);
            // The server hasn't decided: the next progress of a mission asks again.
            if (!task.IsAnswered)
                askedForMission.ExceptWith(missing.Select(id => (eventContentId, id)));
        });
    }
}
