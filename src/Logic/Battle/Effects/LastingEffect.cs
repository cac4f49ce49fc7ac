using System.Collections;

namespace Zorv.Battles;

/// <summary>
/// An effect that works for as long as its marker on the target lasts: it follows events, and undoes its work when the marker ends.
/// </summary>
public abstract class LastingEffect(LogicEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    protected Battle Battle { get; private set; } = null!;
    protected LogicEffectProcessor Processor => Battle.LogicEffectProcessor;
    protected ExpirableObjectHolder<DotAbility> Holder { get; private set; } = null!;

    public void Activate(Battle battle, ExpirableObjectHolder<DotAbility> ability)
    {
        Battle = battle;
        Holder = ability;
        Begin();
        CoroutineManager.Instance.StartCoroutine(Check());
    }

    /// <summary>Asked once now, then in the late pass of every frame.</summary>
    private IEnumerator Check()
    {
        for (var isFirst = true; ; isFirst = false)
        {
            if (!Holder.IsExpired)
                Tick(isFirst);
            if (Holder.IsExpired)
                break;
            yield return WaitForLateUpdate.Next;
        }
        End();
    }

    protected abstract void Begin();

    protected abstract void End();

    protected virtual void Tick(bool isFirst)
    {
    }

    /// <summary>Follow-up effects resolve in the next frame.</summary>
    protected void Send(LogicEffect? effect)
    {
        if (effect != null)
            Battle.Push(effect, 1, null);
    }
}
