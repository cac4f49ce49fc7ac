using System.Collections;
using AnimatorTable = Zorv.Data.AnimatorData;

namespace Zorv.MinigameShooting;

/// <summary>The controllers' states, by which the tables know their lengths. `CharacterState` numbers them differently.</summary>
public enum AnimatorState
{
    Idle,
    Attack,
    Move,
    Die,
    PublicSkill1,
    PublicSkill2,
    PublicSkill3,
    Delay,
    None,
}

/// <summary>Plays a fighter's movements, and tells his behaviour at the end of each cycle.</summary>
public sealed class CharacterAnimationController
{
    /// <summary>Of a movement that the tables don't know.</summary>
    private const float UsualLength = 1;

    private static readonly string[] names = Enum.GetNames<AnimatorState>();
    private static readonly string[] paths = Array.ConvertAll(names, static name => $"{AnimatorController.LayerName}.{name}");

    private readonly Character character;
    private readonly Animator? animator;
    private Func<bool>? animationEndCallback;
    private float endCallbackTimer;
    private Routine? endRoutine;

    public CharacterAnimationController(Character character)
    {
        this.character = character;
        animator = character.GetComponentInChildren<Animator>();
        if (animator?.Controller is not AnimatorController controller || DataManager.Get<AnimatorTable>() is not AnimatorTable data)
            return;
        var row = data.GetData(controller.Name);
        foreach (var state in Enum.GetValues<AnimatorState>())
            if (!row.IsEmpty && AnimatorTable.GetStateData(row, names[(int)state]) is AniStateData known)
                StateDataDic[state] = known;
    }

    public Dictionary<AnimatorState, AniStateData> StateDataDic { get; } = [];

    public AnimatorState CurAnimation { get; private set; }

    /// <summary>Seconds of one cycle.</summary>
    public float GetLength(AnimatorState state) => state switch
    {
        AnimatorState.Attack => character.Stat.ShotTime.Seconds,
        AnimatorState.Delay => character.AttackData?.AttackDelayTime ?? 0,
        _ => StateDataDic.TryGetValue(state, out var known) ? known.Length : UsualLength,
    };

    /// <summary>`endCallback` answers whether something else has begun.</summary>
    public void Play(AnimatorState ani, Func<bool>? endCallback)
    {
        animator?.Play(names[(int)ani], 0);
        Begin(ani, endCallback);
    }

    public void CrossFade(AnimatorState ani, float crossFade, float normalizedTime, Func<bool>? endCallback)
    {
        animator?.CrossFade(names[(int)ani], crossFade, normalizedTime);
        Begin(ani, endCallback);
    }

    /// <summary>None for a skill that is a single movement.</summary>
    public Timeline? GetPlayableAsset(int index) => character.PublicSkillTimelinePlayer?.Timelines.ElementAtOrDefault(index);

    /// <summary>A public skill that has a scene of its own. `endCallback` comes once, at its end.</summary>
    public bool PlayPublicTimeline(int index, AnimatorState ani, Func<bool>? endCallback)
    {
        if (GetPlayableAsset(index) is not Timeline scene)
            return false;
        Play(AnimatorState.None, null);
        character.AudioController.OnPlayAnimation(paths[(int)ani], false);
        Show(scene);
        if (endCallback != null)
            endRoutine = character.StartRoutine(TimelineEndCallback(scene.Duration, endCallback));
        return true;
    }

    private void Show(Timeline scene)
    {
        var player = character.PublicSkillTimelinePlayer!;
        player.Stop();
        player.Timeline = scene;
        player.Play();
    }

    private static IEnumerator TimelineEndCallback(float seconds, Func<bool> endCallback)
    {
        yield return new WaitSeconds(seconds);
        endCallback();
    }

    /// <summary>Any scene, beside what the fighter does. Another state cuts it short, but `endCallback` comes when its time is over.</summary>
    public IEnumerator CoPlayPublicTimeline(Timeline scene, Action? endCallback)
    {
        var state = character.StateMachine!.CurState;
        Show(scene);
        for (var time = 0f; time < scene.Duration; time += Time.Delta)
        {
            if (character.StateMachine.CurState != state || state == CharacterState.Die)
                character.PublicSkillTimelinePlayer!.Stop();
            yield return null;
        }
        endCallback?.Invoke();
    }

    private void Begin(AnimatorState ani, Func<bool>? endCallback)
    {
        character.StopRoutine(endRoutine);
        CurAnimation = ani;
        animationEndCallback = endCallback;
        endCallbackTimer = 0;
        Tell();
    }

    private void Tell() => character.AudioController.OnPlayAnimation(paths[(int)CurAnimation], false);

    public void Step()
    {
        if (animationEndCallback == null)
            return;
        endCallbackTimer += Time.Delta;
        var length = GetLength(CurAnimation);
        if (endCallbackTimer < length)
            return;
        endCallbackTimer -= length;
        if (!animationEndCallback())
            Tell();
    }

    public void RefreshAttackSpeed() => SetAnimationTime(AnimatorState.Attack, character.Stat.ShotTime.Seconds);

    /// <summary>One cycle takes so many seconds from now on.</summary>
    public void SetAnimationTime(AnimatorState state, float seconds)
    {
        if (seconds > 0 && StateDataDic.TryGetValue(state, out var known))
            animator?.SetFloat(names[(int)state], known.Length / seconds);
    }
}
