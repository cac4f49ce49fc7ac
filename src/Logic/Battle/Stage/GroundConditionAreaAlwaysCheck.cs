/*
 * Reports its condition repeatedly for as long as the section runs, by comparing who is in the
 * area now with who was there at the last check. The routine from `Start` asks `TriggerCount` in
 * each step while the area is active, and that asks the process chosen in `Initialize`. Processes
 * share two hit lists that swap roles after a check, and one result list that is used again. `End`
 * arms the condition anew instead of only stopping it.
 */
using System.Collections;

namespace Zorv.Battles;

/// <summary>Fires every time, once for each character that triggers it.</summary>
public sealed class GroundConditionAreaAlwaysCheck : GroundConditionAreaBase
{
    private CheckProcess? checkProcess;

    /// <summary>Each firing arms it with a fresh process, but `End` lets those inside stay known.</summary>
    public override void Initialize(GroundEvent e)
    {
        base.Initialize(e);
        checkProcess = Trigger switch
        {
            TriggerType.Enter => new EnterProcess(this),
            TriggerType.Stay => new StayProcess(this),
            TriggerType.Exit => new ExitProcess(this),
            _ => null,
        };
    }

    public override void Start() => Run(ref updateEtor, CoUpdate());

    /// <summary>Else everybody still inside would fire again with the next one to come.</summary>
    public override void End()
    {
        // Taken before `Rearm`, so that the process that knows who is inside can be put back
        // afterwards.
        var known = checkProcess;
        Rearm();
        if (Trigger == TriggerType.Enter && IsInSection)
            checkProcess = known;
    }

    private IEnumerator CoUpdate()
    {
        while (IsInSection)
        {
            if (isActive)
                for (int i = 0, count = TriggerCount(); i < count; i++)
                {
                    OnAchieve();
                    // `Enter` keeps its first count: a second check would already find the
                    // newcomers among the previous hits and give 0. Three arriving together thus
                    // give three firings. The other triggers check anew after each firing and go
                    // on only while `i` is below the new count.
                    if (Trigger != TriggerType.Enter)
                        count = TriggerCount();
                }
            yield return WaitForPreUpdate.Next;
        }
    }

    private int TriggerCount()
    {
        if (checkProcess is not CheckProcess process || GetCharacterList() is not List<Character> characters)
            return 0;
        var size = process.CheckTargets(characters).Count;
        // For `PlayerAll` the number found becomes one firing or none: with four in the list, four
        // found give 1 and three give 0.
        return Target != TargetType.PlayerAll ? size
            : size == characters.Count ? 1
            : 0;
    }

    private abstract class CheckProcess(GroundConditionAreaAlwaysCheck area)
    {
        protected readonly GroundConditionAreaAlwaysCheck Area = area;
        protected readonly List<Character> found = [];
        /// <summary>
        /// Not readonly, unlike `found`, because `RememberHits` exchanges it with `hits`.
        /// </summary>
        protected List<Character> previouslyHitCharacters = [];
        protected List<Character> hits = [];

        /// <summary>The list is filled anew by the next call.</summary>
        public abstract List<Character> CheckTargets(List<Character> characters);

        protected void GetHitCharacters(List<Character> characters)
        {
            hits.Clear();
            found.Clear();
            foreach (var character in characters)
                if (IsCounted(character) && Area.IsInside(character))
                    hits.Add(character);
        }

        /// <summary>
        /// Swapping saves a new list per check. It has to come after the comparison, and the older
        /// list is cleared by the next `GetHitCharacters`.
        /// </summary>
        protected void RememberHits() => (previouslyHitCharacters, hits) = (hits, previouslyHitCharacters);
    }

    private sealed class EnterProcess(GroundConditionAreaAlwaysCheck area) : CheckProcess(area)
    {
        public override List<Character> CheckTargets(List<Character> characters)
        {
            GetHitCharacters(characters);
            // If A was inside before and now A and B are, only B is found.
            foreach (var character in hits)
                if (!previouslyHitCharacters.Contains(character))
                    found.Add(character);
            RememberHits();
            return found;
        }
    }

    private sealed class ExitProcess(GroundConditionAreaAlwaysCheck area) : CheckProcess(area)
    {
        public override List<Character> CheckTargets(List<Character> characters)
        {
            GetHitCharacters(characters);
            // `hits` is built from the current list, so a character who has dropped out of that
            // list counts as having left too.
            foreach (var character in previouslyHitCharacters)
                if (!hits.Contains(character))
                    found.Add(character);
            RememberHits();
            return found;
        }
    }

    private sealed class StayProcess(GroundConditionAreaAlwaysCheck area) : CheckProcess(area)
    {
        private readonly StayTable stayDatas = new(area);

        public override List<Character> CheckTargets(List<Character> characters)
        {
            GetHitCharacters(characters);
            stayDatas.BeginCheck();
            // A character is found in each further check once his time is reached, since `See`
            // doesn't reset it. Only leaving does, through `ForgetUnseen`.
            foreach (var character in hits)
                if (stayDatas.See(character))
                    found.Add(character);
            stayDatas.ForgetUnseen();
            return found;
        }
    }
}
