/*
 * Shows one balloon at a time beside a character. The Play overloads turn a behaviour, status,
 * heal or terrain grade into an EmojiEvent and end in the one that takes a loop count, which
 * refuses events that are disabled or not urgent enough. For the rest CoOpen waits, opens, holds
 * and closes, with EmojiTweener for the scaling and EmojiContent for the picture. Switching the
 * object off leads to OnDisable, which frees the priority for the next event. Initialize has to
 * run first, as it binds the character and the side.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>
/// A small balloon beside a fighter: she reloads, she panics, that did her good. What matters more replaces what matters less.
/// </summary>
public sealed class Emoji : Behaviour
{
    [Bind] public EmojiTweener emojiTweener = null!;
    [Bind] public Transform leftTransform = null!;
    [Bind] public Transform rightTransform = null!;
    [Bind] public EmojiContent[] contents = [];

    private UIHPBar? parent;
    private CharacterVisual? characterVisual;
    private DepthGroup? depths;
    private Routine? open;
    private EmojiContent? activeContent;
    private List<EmojiEvent>? disableEmojiList;
    /// <summary>
    /// Lower numbers are more urgent; the largest int stands for no balloon, so that any lower
    /// value gets through.
    /// </summary>
    private int currentPriority = int.MaxValue;
    private bool isFlip;

    public EmojiEvent CurrentEmoji { get; private set; }

    /// <summary>
    /// Without a character the balloon counts as farthest from the camera.
    /// </summary>
    public float ViewZ => characterVisual != null ? characterVisual.FloaterDistanceFromCamera : float.MaxValue;

    public void Initialize(CharacterVisual visual, UIHPBar uiHpBar)
    {
        characterVisual = visual;
        parent = uiHpBar;
        // Events this character does not show; null, and so no restriction, when she has no such
        // component.
        disableEmojiList = visual.GetComponentInChildren<DisableEmoji>(includeInactive: true)?.DisableEmojiList;
        isFlip = visual.Character!.GroupTag == GroupTag.Group01;
        emojiTweener.Transform.SetParent(isFlip ? leftTransform : rightTransform, false);
        emojiTweener.Transform.LocalPosition = Vector3.Zero;
        var row = DataManager.Need<CharacterData>().GetCharacterData(visual.Character.CharacterId);
        var above = new Vector3(0, row.HpBarHeight, 0);
        if (GetComponent<FloatingUIPositionComponent>() is FloatingUIPositionComponent follower)
        {
            follower.Target = visual.Floater;
            follower.WorldPositionOffset = above;
            // The sideways offset changes its sign with the side: 30 becomes +30 for Group01 and
            // -30 for others.
            follower.LocalPositionOffset = above + new Vector3(isFlip ? row.EmojiOffsetX : -row.EmojiOffsetX, row.EmojiOffsetY, 0);
        }
        foreach (var content in contents)
            content.SceneObject.SetActive(false);
    }

    // What calls for one.

    public void Play(BehaviorType behaviorType, ActionState actionState)
    {
        switch (behaviorType)
        {
            case BehaviorType.Dying:
                Play(EmojiEvent.NearyDead, 1);
                break;
            case BehaviorType.NormalAttack03:
                Play(EmojiEvent.SignalLeader, 1);
                break;
            case BehaviorType.NormalAttack01 when actionState == ActionState.Phase01:
                Play(EmojiEvent.Reload, 1);
                break;
        }
    }

    public void Play(HeroStatus status)
    {
        if (status is HeroStatus.Panic or HeroStatus.Silence or HeroStatus.Blind)
            Play(status switch { HeroStatus.Panic => EmojiEvent.Panic, HeroStatus.Silence => EmojiEvent.Silence, _ => EmojiEvent.Blind },
                1);
    }

    public void Play(LifeGainEventArgs lifeGainEvent)
    {
        // Later ticks of a heal over time pass silently, so they do not call for the balloon again
        // and again.
        if (lifeGainEvent.DotIndex <= 1)
            Play(EmojiEvent.Nice, 1);
    }

    public void Play(TerrainAdaptationStat adaptionStat)
    {
        // The two enums meet by name, so a renamed member on either side loses its balloon without
        // an error.
        if (Enum.IsDefined(adaptionStat) && Enum.TryParse<EmojiEvent>($"TerrainAdaption{adaptionStat}", out var grade))
            Play(grade, 1);
    }

    public void PlayTerrainAdaption()
    {
        if (characterVisual != null)
            characterVisual.PlayAdaptionEmoji();
    }

    public void Play(EmojiEvent emojiEvent, int loopCount)
    {
        // Equal priority is refused too, so an event cannot restart its own balloon: while 3 is
        // showing, 3 and 5 are turned away and 2 gets through.
        if (disableEmojiList?.Contains(emojiEvent) == true || !DataManager.Need<EmoticonData>().TryGetValue(emojiEvent, out var row)
            || !row.EmojiTurnOn || row.OrderOfPriority >= currentPriority)
            return;
        var content = Array.Find(contents, content => content.Type == emojiEvent);
        // A reload balloon lasts as long as the reload; others last as long as their clip if the
        // row asks for it and a picture exists, or else the common time.
        var seconds = emojiEvent == EmojiEvent.Reload ? ReloadSeconds()
            : row.EmojiDuration && content != null ? content.AnimationLength : EmojiContent.CommonDuration;
        // Leaves before anything is touched, so a balloon already showing goes on undisturbed.
        if (seconds <= 0)
            return;
        SceneObject.SetActive(true);
        // The one that waited or showed is over, with everything that would still have come of it.
        StopRoutine(open);
        HideContent();
        activeContent = content;
        currentPriority = row.OrderOfPriority;
        CurrentEmoji = emojiEvent;
        if (content != null)
            content.Mirror(isFlip, row.EmojiReversal);
        // Keeps the balloon unseen through the delay; CoOpen gives it its full size.
        Transform.LocalScale = Vector3.Zero;
        if (GetComponent<FloatingUIPositionComponent>() is FloatingUIPositionComponent follower)
            follower.ResetPosition();
        if (SceneObject.ActiveInHierarchy)
            open = StartRoutine(CoOpen(row.ShowEmojiDelay * 0.001f, seconds, loopCount));
    }

    private float ReloadSeconds()
    {
        var character = characterVisual!.Character!;
        var speed = character.CurrentStat[StatType.NormalAttackSpeed];
        // Speed counts in ten-thousandths: 60 frames at 30 per second and a speed of 20000 take 60
        // / (2 * 30) = 1 second. Too low a speed or missing frames give 0, which Play turns away.
        return speed >= 1 && character.TryGetNormalAttackAnimationFrame(SkillSlot.NormalAttack01, "AttackReloadDuration", out var frames)
            ? frames / (speed * 0.0001f * character.BattleCache.GameTime.FramePerSecond)
            : 0;
    }

    private IEnumerator CoOpen(float delay, float seconds, int loopCount)
    {
        // Each round repeats the delay as well, and waits for the closing tween before the next
        // one opens.
        for (; loopCount > 0; loopCount--)
        {
            yield return new WaitSeconds(delay);
            Transform.LocalScale = Vector3.One;
            emojiTweener.PlayOnTween();
            if (activeContent != null)
                activeContent.Play();
            yield return new WaitSeconds(seconds);
            yield return CoTurnOff();
        }
        SceneObject.SetActive(false);
    }

    private IEnumerator CoTurnOff()
    {
        emojiTweener.PlayOffTween();
        yield return new WaitSeconds(emojiTweener.turnOffTween.Duration);
    }

    /// <summary>The balloon closes, empty.</summary>
    public void Stop()
    {
        // The priority is held until OnDisable, so less urgent events are still refused while the
        // balloon closes.
        StopRoutine(open);
        HideContent();
        if (SceneObject.ActiveInHierarchy)
            open = StartRoutine(CoStop());
        else
            SceneObject.SetActive(false);
    }

    private IEnumerator CoStop()
    {
        yield return CoTurnOff();
        SceneObject.SetActive(false);
    }

    private void HideContent()
    {
        if (activeContent != null)
            activeContent.SceneObject.SetActive(false);
        activeContent = null;
    }

    protected override void OnDisable()
    {
        StopAllRoutines();
        currentPriority = int.MaxValue;
        HideContent();
        // This also runs when a parent is switched off. Going off itself keeps the emptied balloon
        // from coming back with that parent.
        if (SceneObject.ActiveSelf)
            SceneObject.SetActive(false);
    }

    public void UpdateDepth(int depth) => (depths ??= new DepthGroup(SceneObject)).Move(depth);

    public void SetVisibility(bool isVisible) => Transform.LocalScale = isVisible ? Vector3.One : Vector3.Zero;

    public void Unload()
    {
        if (parent != null)
            parent.UnloadWidget(this);
    }

    /// <summary>
    /// Puts a picture up directly, without data, priority or timing.
    /// </summary>
    internal void Sample(EmojiEvent shown, Vector3 place)
    {
        SceneObject.SetActive(true);
        Transform.LocalPosition = place;
        Array.Find(contents, content => content.Type == shown)?.SceneObject.SetActive(true);
    }
}

/// <summary>One picture of a balloon.</summary>
public sealed class EmojiContent : Behaviour
{
    public EmojiEvent Type;
    [Bind(Optional = true)] public Label? countLabel;

    /// <summary>
    /// Milliseconds in the data, seconds here: 1500 gives 1.5.
    /// </summary>
    public static float CommonDuration => ConstData.CombatData.EmojiDefaultTime * 0.001f;

    public float AnimationLength => GetComponent<ClipPlayer>()?.Clip?.Length ?? CommonDuration;

    /// <summary>Its number stays readable.</summary>
    public void Mirror(bool isFlip, bool isReversed)
    {
        // Either reason mirrors the picture, and both together do not cancel out.
        Transform.LocalScale = new(isFlip || isReversed ? -1 : 1, 1, 1);
        // The label mirrors itself once more inside the mirrored picture, and -1 * -1 gives 1.
        if (countLabel != null)
            countLabel.Transform.LocalScale = Transform.LocalScale;
    }

    public void Play()
    {
        SceneObject.SetActive(true);
        GetComponent<ClipPlayer>()?.Play();
    }
}

public sealed class EmojiTweener : Behaviour
{
    [Bind] public TweenScale turnOnTween = null!;
    [Bind] public TweenScale turnOffTween = null!;

    public void PlayOnTween()
    {
        // The last balloon has closed, and everything in it is small since.
        turnOffTween.Sample(0);
        Play(turnOnTween, turnOffTween);
    }

    public void PlayOffTween() => Play(turnOffTween, turnOnTween);

    private static void Play(Tween tween, Tween other)
    {
        // Stopped first, so that opening and closing do not both pull at the scale.
        other.Stop();
        tween.ResetToBeginning();
        tween.PlayForward();
    }
}
