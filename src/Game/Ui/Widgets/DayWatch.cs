using System.Collections;

namespace Zorv.Ui;

/// <summary>Tickets come with the day, and nothing else tells so. A lobby that stands open then shows them at once.</summary>
internal static class DayWatch
{
    /// <summary>`also` is what the screen has to ask for.</summary>
    public static IEnumerator CoTell(Action? also = null)
    {
        var day = ServerClock.Now;
        while (true)
        {
            yield return WaitRealSeconds.One;
            if (TimeService.IsSameDay(day, ServerClock.Now))
                continue;
            day = ServerClock.Now;
            MessagingSystem.Instance.TriggerMessage(new CurrencyUpdateMessage());
            also?.Invoke();
        }
    }
}
