namespace Zorv.Presentation;

/// <summary>The short flash of a character that is hit, or of a cover. One that is aimed at keeps that look.</summary>
internal sealed class HitFlash(Behaviour owner, List<Material> materials)
{
    private Routine? playing;

    public void Play(bool isAimedAt)
    {
        Stop();
        if (!isAimedAt && materials.Count > 0 && owner.SceneObject.ActiveInHierarchy
            && EntityVisualService.HitShaderAnimationData is ShaderBaseAnimationData flash)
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
