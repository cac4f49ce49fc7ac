using System.Collections;

namespace Zorv.Accounts;

/// <summary>Where the player stands in an event's dice race.</summary>
public sealed class EventContentDiceRaceObject : IAccountPart
{
    public EventContentDiceRaceDB? EventContentDiceRace { get; set; }

    public void Forget() => EventContentDiceRace = null;

    public void Sync(EventContentDiceRaceDB? eventContentDiceRace) => EventContentDiceRace = eventContentDiceRace;

    /// <summary>Ends with the answer, whatever it is.</summary>
    public IEnumerator Co_RequestEventContentDiceRaceLobby(long eventContentId)
    {
        yield return NetworkTaskManager.Send(new DiceRaceLobbyNetworkTask { EventContentId = eventContentId });
    }

    /// <summary>Whether the next lap's reward waits. Both lists are none for an event without such rewards.</summary>
    public bool DiceRaceLapRewardRedDot(long eventContentId, out List<long>? alreadyReceivedRewardList,
        out List<EventContentDiceRaceLapRewardInfo>? diceRaceLapRewardInfoList)
    {
        alreadyReceivedRewardList = null;
        if (!DataManager.Need<EventContentData>().TryGetDiceRaceLapRewardInfo(eventContentId, out diceRaceLapRewardInfoList))
            return false;
        var received = EventContentDiceRace?.ReceiveRewardLapCount ?? 0;
        alreadyReceivedRewardList = [.. diceRaceLapRewardInfoList.Select(static info => (long)info.RequiredLapCount)
            .Where(laps => laps <= received)];
        return diceRaceLapRewardInfoList.Find(info => info.RequiredLapCount > received) is EventContentDiceRaceLapRewardInfo next
            && EventContentDiceRace?.LapCount >= next.RequiredLapCount;
    }
}
