using System.Collections;

namespace Zorv.Ui;

/// <summary>Tickets come with the day, and nothing else tells so. A lobby that stands open then shows them at once.</summary>
internal static class DayWatch
{
    public static IEnumerator CoTell()
    {
        var day = ServerClock.Now;
        while (true)
        {
            yield return WaitRealSeconds.One;
            if (TimeService.IsSameDay(day, ServerClock.Now))
                continue;
            day = ServerClock.Now;
            MessagingSystem.Instance.TriggerMessage(new CurrencyUpdateMessage());
        }
    }
}
