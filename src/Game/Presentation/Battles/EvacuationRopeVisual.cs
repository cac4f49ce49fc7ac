using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>The rope that a fallen student is pulled up by. Its movements tell when she hooks on, and when she is gone.</summary>
public sealed class EvacuationRopeVisual : EntityVisual
{
    private const string OpenOut = "Base Layer.OpenOut", Swing = "Base Layer.Swing";

    /// <summary>The student hangs a little nearer than she stood, and gets there by this share of the way each second.</summary>
    private const float HangingShare = 0.75f, PullSpeed = 5;

    private const float SwingBlend = 0.1f;

    // Its template sets these.

    public Animator? animator;
    public SceneObject? attatchPoint;

    private CharacterVisual? characterVisual;

    public bool ShouldCharacterAttatch { get; private set; }

    public bool IsAttatched { get; private set; }

    public void SetCharacter(CharacterVisual visual)
    {
        characterVisual = visual;
        Transform.Position = visual.Transform.Position;
    }

    /// <summary>The rope drops; then the student may hook on.</summary>
    public void Appear(Action onAppeared)
    {
        SceneObject.SetActive(true);
        StartRoutine(CoAppear(onAppeared));
    }

    private IEnumerator CoAppear(Action onAppeared)
    {
        if (animator != null)
        {
            animator.Play(OpenOut, 0);
            animator.Step(0);
            yield return new WaitSeconds(animator.Current.Length);
        }
        ShouldCharacterAttatch = true;
        onAppeared();
        if (animator == null || !animator.CrossFade(Swing, SwingBlend))
            FinishSwing(false);
    }

    /// <summary>Called by the rope's swing.</summary>
    public void Attatch()
    {
        if (!ShouldCharacterAttatch || attatchPoint == null || characterVisual == null)
            return;
        characterVisual.Transform.SetParent(attatchPoint.Transform, keepWorld: true);
        StartRoutine(CoPull(characterVisual.Transform, characterVisual.Transform.LocalPosition * HangingShare));
        IsAttatched = true;
    }

    private static IEnumerator CoPull(Transform pulled, Vector3 goal)
    {
        while (pulled != null && pulled.LocalPosition != Vector3.Zero)
        {
            var share = Math.Clamp(PullSpeed * Time.Delta, 0, 1);
            pulled.LocalPosition = Vector3.Lerp(pulled.LocalPosition, goal, share);
            pulled.LocalRotation = Quaternion.Slerp(pulled.LocalRotation, Quaternion.Identity, share);
            yield return null;
        }
    }

    /// <summary>Called by the end of the rope's swing; earlier when she comes back.</summary>
    public void FinishSwing(bool isRevived)
    {
        if (characterVisual is CharacterVisual visual && visual != null)
        {
            characterVisual = null;
            if (ShouldCharacterAttatch && attatchPoint != null && visual.Transform.Parent == attatchPoint.Transform)
            {
                visual.Transform.SetParent(null, keepWorld: true);
                visual.SetVisibility(isRevived);
            }
            TaskManager.Instance.GetTask<ZorvBattleTask>()?.EvacuationHandler.CheckEvacuationFinished(visual);
            visual.RopeVisual = null;
            visual.ReleaseAddressable();
        }
        Destroy(SceneObject);
    }
}
