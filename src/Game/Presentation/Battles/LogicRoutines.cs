using System.Collections;

namespace Zorv.Presentation;

/// <summary>What is shown in step with a battle's logic frames.</summary>
public static class LogicRoutines
{
    /// <summary>One that fails ends alone; the battle's own step goes on.</summary>
    public static void Follow(this Battle? battle, IEnumerator routine) => battle?.Routines.StartCoroutine(Guarded(routine));

    private static IEnumerator Guarded(IEnumerator routine)
    {
        while (true)
        {
            try
            {
                if (!routine.MoveNext())
                    yield break;
            }
            catch (Exception error)
            {
                Log.Error($"While showing {routine}", error);
                yield break;
            }
            yield return routine.Current;
        }
    }
}
