namespace Zorv.Presentation;

/// <summary>The short flash of a character that is hit, or of a cover. One that is aimed at keeps that look.</summary>
internal sealed class HitFlash(Behaviour owner, List<Material> materials)
{
    /// <summary>Seconds from one flash to the next: under the fire of a whole team a big target would stay pale.</summary>
    private const float Pause = 0.6f;

    private Routine? playing;
    private float last = -Pause;

    public void Play(bool isAimedAt)
    {
        // A stage may begin its clock anew.
        if (Time.Now >= last && Time.Now - last < Pause)
            return;
        Stop();
        if (isAimedAt || materials.Count == 0 || !owner.SceneObject.ActiveInHierarchy
            || EntityVisualService.HitShaderAnimationData is not ShaderBaseAnimationData flash)
            return;
        last = Time.Now;
        playing = owner.StartRoutine(flash.CoPlay(materials));
    }

    public void Stop()
    {
        if (playing == null)
            return;
        owner.StopRoutine(playing);
        playing = null;
        EntityVisualService.HitShaderAnimationData?.Reset(materials, 1);
    }
}
