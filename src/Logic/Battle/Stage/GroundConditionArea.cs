/*
 * Waits until characters enter, stay in or leave an area, then reports the condition as met once
 * and stops looking. `Initialize` picks the check for the trigger, `Start` runs a routine that
 * asks it again at every pre-update step, and `End` stops that routine. A check works on the list
 * the base class selects and asks either for any one character or, with `PlayerAll`, for the whole
 * list. Stay times and past visitors live in the check object, so `Initialize` has to come before
 * `Start` and wipes them.
 */
using System.Collections;

namespace Zorv.Battles;

/// <summary>Fires once each time its event is started.</summary>
public sealed class GroundConditionArea : GroundConditionAreaBase
{
    private CheckProcess? checkProcess;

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

    public override void End() => Stop(ref updateEtor);

    private IEnumerator CoUpdate()
    {
        // While the area is inactive `Check` isn't called, so no stay time and no visit is noted
        // before activation. A trigger without a process gives null here, and the routine just
        // goes on waiting.
        while (!isActive || checkProcess?.Check() != true)
            yield return WaitForPreUpdate.Next;
        OnAchieve();
    }

    private abstract class CheckProcess(GroundConditionArea area)
    {
        protected readonly GroundConditionArea Area = area;

        protected bool AskAll => Area.Target == TargetType.PlayerAll;

        public bool Check() => Area.GetCharacterList() is List<Character> characters && Check(characters);

        protected abstract bool Check(List<Character> characters);
    }

    private sealed class EnterProcess(GroundConditionArea area) : CheckProcess(area)
    {
        protected override bool Check(List<Character> characters)
        {
            // One comparison serves both questions: for any one, the first character inside gives
            // true; for all, the first one outside gives false. If nobody decides it, the answer
            // is the opposite.
            foreach (var character in characters)
                if (IsCounted(character) && Area.IsInside(character) != AskAll)
                    return !AskAll;
            return AskAll;
        }
    }

    private sealed class StayProcess(GroundConditionArea area) : CheckProcess(area)
    {
        private readonly StayTable stayDatas = new(area);

        protected override bool Check(List<Character> characters)
        {
            stayDatas.BeginCheck();
            var all = AskAll;
            foreach (var character in characters)
            {
                if (!IsCounted(character))
                    continue;
                if (!Area.IsInside(character))
                {
                    if (AskAll)
                        stayDatas.Forget(character);
                    all = false;
                    continue;
                }
                var longEnough = stayDatas.See(character);
                // Leaving early skips `ForgetUnseen`, which is harmless because the routine asks
                // no more after a true.
                if (longEnough && !AskAll)
                    return true;
                // For all, the loop goes on after a short stay, so that everybody's time grows in
                // the same check.
                all &= longEnough;
            }
            if (all)
                return true;
            stayDatas.ForgetUnseen();
            return false;
        }
    }

    private sealed class ExitProcess(GroundConditionArea area) : CheckProcess(area)
    {
        /// <summary>The characters that have been inside.</summary>
        private readonly List<int> enterted = [];

        protected override bool Check(List<Character> characters)
        {
            if (AskAll)
                return HaveAllLeft(characters);
            // Leavers are sought before new visitors are noted. It runs backwards because
            // `RemoveAt` shifts the later entries. Who is dead or no longer listed is dropped and
            // doesn't count as leaving.
            for (var i = enterted.Count - 1; i >= 0; i--)
            {
                if (Find(characters, enterted[i]) is not { Alive: true } character)
                    enterted.RemoveAt(i);
                else if (!Area.IsInside(character))
                    return true;
            }
            foreach (var character in characters)
                if (IsCounted(character) && Area.IsInside(character))
                    Note(character);
            return false;
        }

        private bool HaveAllLeft(List<Character> characters)
        {
            var all = true;
            foreach (var character in characters)
            {
                if (!IsCounted(character))
                    continue;
                if (Area.IsInside(character))
                {
                    Note(character);
                    all = false;
                }
                else
                {
                    // Being outside isn't enough: one who has never been inside keeps the answer
                    // false. The loop never breaks off, so everybody inside still gets noted.
                    all &= enterted.Contains(character.EntityId.UniqueId);
                }
            }
            return all;
        }

        private void Note(Character character)
        {
            if (!enterted.Contains(character.EntityId.UniqueId))
                enterted.Add(character.EntityId.UniqueId);
        }

        private static Character? Find(List<Character> characters, int id)
        {
            foreach (var character in characters)
                if (character.EntityId.UniqueId == id)
                    return character;
            return null;
        }
    }
}
