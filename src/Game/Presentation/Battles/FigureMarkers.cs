namespace Zorv.Presentation;

/// <summary>Flies as high as the one it belongs to.</summary>
public sealed class ApplyAirUnitHeightToTransform : Behaviour;

/// <summary>Parts that neither light up when they are aimed at nor flash when they are hit.</summary>
public sealed class HighlightRendererException : Behaviour
{
    public List<Renderer> HighlightExceptionList = [];
}

/// <summary>Feelings that she never shows.</summary>
public sealed class DisableEmoji : Behaviour
{
    public List<EmojiEvent> DisableEmojiList = [];
}

/// <summary>The figure's whole body turns, wherever her hips are.</summary>
public sealed class NoRotateBodyOnlyInVisualTransformGapCorrection : Behaviour;

/// <summary>Lets one thing be there only while another one is seen.</summary>
public sealed class RendererActivationCheck : Behaviour
{
    public Renderer? Target;
    public SceneObject? ActivationTarget;

    protected override void Update()
    {
        if (Target != null && ActivationTarget != null && ActivationTarget.ActiveSelf != Target.Enabled)
            ActivationTarget.SetActive(Target.Enabled);
    }
}
