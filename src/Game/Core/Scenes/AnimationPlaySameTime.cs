namespace Zorv.Core;

/// <summary>Plays all clips of its object together, each on a layer of its own.</summary>
public sealed class AnimationPlaySameTime : Behaviour
{
    private ClipPlayer? ani;

    protected override void OnCreate() => ani = GetComponent<ClipPlayer>();

    protected override void OnStart()
    {
        if (ani == null)
            return;
        for (var i = 0; i < ani.Clips.Count; i++)
        {
            var name = ani.Clips[i].Name;
            ani[name]!.Layer = i;
            ani.Play(name);
        }
    }
}
