using System.Collections;

namespace Zorv.Battles;

/// <summary>
/// Ends a character's state after a time or a number of things he did. It is started when the state becomes current, and only once.
/// </summary>
public class LogicEffectExpireChecker(Character owner, ExpirableObjectHolder<DotAbility>? effect, LogicEffectEndCondition endCondition,
    int endConditionArgument)
{
    private IEnumerator? conditionChecker;
    private Action? onStop;

    public LogicEffectEndCondition EndCondition { get; } = endCondition;
    public int EndConditionArgument { get; } = endConditionArgument;
    public Character Owner { get; } = owner;

    public void StartConditionChecker()
    {
        conditionChecker = EndCondition switch
        {
            LogicEffectEndCondition.Duration => CoDurationCheck(),
            LogicEffectEndCondition.ReloadCount => CoCountCheck(new ReloadCounter(Owner)),
            LogicEffectEndCondition.AmmoCount => CoCountCheck(new AmmoCounter(Owner)),
            LogicEffectEndCondition.AmmoHit => CoHitCheck(new AmmoHitCounter(Owner)),
            LogicEffectEndCondition.UseExSkillCount => CoCountCheck(new ExSkillCounter(Owner)),
            _ => null,
        };
        if (conditionChecker is not null)
            CoroutineManager.Instance.StartCoroutine(conditionChecker);
    }

    public void StopConditionChecker()
    {
        if (conditionChecker is null)
            return;
        CoroutineManager.Instance.StopCoroutine(conditionChecker);
        conditionChecker = null;
        onStop?.Invoke();
        onStop = null;
    }

    protected virtual void OnExpired()
    {
    }

    private IEnumerator CoDurationCheck()
    {
        while (effect?.IsExpired == false)
            yield return WaitForPreUpdate.Next;
        OnExpired();
    }

    private IEnumerator CoCountCheck(ConditionCounter counter)
    {
        onStop = counter.Stop;
        while (counter.Count < EndConditionArgument)
            yield return WaitForPreUpdate.Next;
        counter.Stop();
        effect?.Expire();
        OnExpired();
    }

    /// <summary>
    /// The state ends with its marker, whose removal the owner hears of. A stopped routine still gets the late step of its frame.
    /// </summary>
    private IEnumerator CoHitCheck(AmmoHitCounter counter)
    {
        onStop = counter.Stop;
        while (counter.Count < EndConditionArgument)
        {
            yield return WaitForLateUpdate.Next;
            if (onStop is null)
                yield break;
        }
        effect?.Expire();
        counter.Stop();
    }
}

/// <summary>The form that a character is in, or is about to take.</summary>
public sealed class FormConversionInfo(Character owner, ExpirableObjectHolder<DotAbility>? effect, int channel,
    LogicEffectEndCondition endCondition, int endConditionArgument, bool isFormConversed, bool releaseFormConversionRequired,
    int releaseFormConversionDuration, bool disableUseSkill)
    : LogicEffectExpireChecker(owner, effect, endCondition, endConditionArgument)
{
    public static FormConversionInfo Default(Character owner) =>
        new(owner, null, -1, LogicEffectEndCondition.None, 0, false, false, 0, false);

    public bool IsFormConversed { get; } = isFormConversed;
    /// <summary>That of the effect that brought the form, -1 for the default form.</summary>
    public int Channel { get; } = channel;
    /// <summary>Leaving this form takes an action first.</summary>
    public bool ReleaseFormConversionRequired { get; set; } = releaseFormConversionRequired;
    public bool ReleaseFormConversionFinished { get; set; }
    public int ReleaseFormConversionDuration { get; } = releaseFormConversionDuration;
    public bool DisableUseSkill { get; } = disableUseSkill;

    /// <summary>Asks for the default form.</summary>
    protected override void OnExpired() => Owner.RequestFormConversion(null, -1, false, false, 0, LogicEffectEndCondition.None, 0, false);
}
