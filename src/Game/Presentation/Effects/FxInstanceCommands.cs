/*
 * Describes, as data, commands that create effects and commands that later find those effects and
 * animate, steer or destroy them. The two sides share no reference: a copy is found again by its
 * name, the template root's name plus CopyMark, in the place that the search mode gives. A
 * requester passes itself to each command, and its type decides which list of owned copies is
 * searched. FxConstantEffect is one such requester: it creates on enable, runs its control
 * commands when told to finish, and destroys what it still owns on disable.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Brings an effect when a clip or a lasting effect asks for it.</summary>
public abstract class InstantiateFxInfoBase : DataAsset
{
    public Template? PrefabFile { get; set; }

    /// <summary>The effect goes with the character that it was made for.</summary>
    public bool CharacterOwnsInstance { get; set; } = true;
    public bool AllowMultipleInstances { get; set; }

    /// <summary>Null when nothing was made.</summary>
    public abstract SceneObject? InstantiateFrom(Component requester);
}

/// <summary>Before a camera, as large on the screen as it was drawn.</summary>
public sealed class InstantiateCameraScreenFxInfo : InstantiateFxInfoBase
{
    public enum PositionType
    {
        NearClipPlane,
        FarClipPlane,
    }

    public RenderUtility.CameraFindType cameraFindType { get; set; }
    public PositionType positionOrigin { get; set; }
    public Vector3 localPosOffset { get; set; }
    public bool scaleFxToFrustumSize { get; set; }
    public Vector3 scaleAtNarrowAspect { get; set; } = Vector3.One;

    public override SceneObject? InstantiateFrom(Component requester)
    {
        if (PrefabFile == null || RenderUtility.FindCamera(requester, cameraFindType) is not Camera camera || camera == null)
            return null;
        var name = PrefabFile.Root.Name + ControlFxInstanceInfoBase.CopyMark;
        // The test looks only at direct children of the chosen camera, so the same effect may
        // still stand before another one.
        if (!AllowMultipleInstances && ControlFxInstanceInfoBase.GetInstanceFromDirectChildren(camera.Transform, name) != null)
            return null;
        // A near plane at 0.3 and an offset Z of 2 put the effect 2.3 units ahead. From the far
        // plane, a negative offset brings it into the view.
        var depth = (positionOrigin == PositionType.NearClipPlane ? camera.Near : camera.Far) + localPosOffset.Z;
        var made = PrefabFile.Create(camera.Transform);
        // This name must stay the same as the one that GetInstance builds, or control commands and
        // the test for multiple instances no longer find the copy.
        made.Name = name;
        made.Transform.LocalPosition = localPosOffset with { Z = depth };
        made.Transform.LocalRotation = Quaternion.Identity;
        // The effect was drawn for the distance at which its template stands.
        var (drawn, scale) = (PrefabFile.Root.Transform.LocalPosition.Z, PrefabFile.Root.Transform.LocalScale);
        var wide = Math.Clamp(ScreenService.ClampedScreenAspectRatio / ScreenService.MostWideAspectRatio, 0, 1);
        // Things shrink on the screen with distance, so the scale follows the depth: drawn at 10
        // and placed at 5, the effect is halved and looks as large as before. A template at depth
        // 0 gives no ratio to work with and gets a scale of one, as does an effect that is not to
        // be scaled.
        made.Transform.LocalScale = scaleFxToFrustumSize && drawn != 0 ? Vector3.Lerp(scale, scaleAtNarrowAspect, wide) * (depth / drawn)
            : Vector3.One;
        return made;
    }
}

/// <summary>Finds an effect again that somebody has brought, and does something with it.</summary>
public abstract class ControlFxInstanceInfoBase : DataAsset
{
    /// <summary>Ends the names of copies.</summary>
    internal const string CopyMark = "(Clone)";

    public enum GetInstanceType
    {
        CreatedByThisCharacter,
        SceneRoot,
        MainCameraTag,
        FxCameraTag,
        ParentCamera,
        GameMainCamera,
        CurrentCamera,
    }

    public Template? OriginalPrefabFile { get; set; }
    public GetInstanceType FindInstanceMode { get; set; }

    public abstract void ExecuteFrom(Component requester);

    /// <summary>
    /// Gives the first match or null. The template's root must bear the same name as the one that
    /// made the copy; two templates with equal root names cannot be told apart here.
    /// </summary>
    public SceneObject? GetInstance(Component requester)
    {
        if (OriginalPrefabFile == null)
            return null;
        var name = OriginalPrefabFile.Root.Name + CopyMark;
        return FindInstanceMode switch
        {
            GetInstanceType.CreatedByThisCharacter => CreatedBy(requester)?.Find(instance => instance != null && instance.Name == name),
            GetInstanceType.SceneRoot => Scenes.Active.Roots.FirstOrDefault(root => root.Name == name),
            GetInstanceType.MainCameraTag => Before(RenderUtility.CameraFindType.MainCameraTag),
            GetInstanceType.FxCameraTag => Before(RenderUtility.CameraFindType.FxCameraTag),
            GetInstanceType.ParentCamera => Before(RenderUtility.CameraFindType.Parent),
            GetInstanceType.GameMainCamera => Before(RenderUtility.CameraFindType.GameMain),
            GetInstanceType.CurrentCamera => Before(RenderUtility.CameraFindType.Current),
            _ => null,
        };

        SceneObject? Before(RenderUtility.CameraFindType mode) =>
            RenderUtility.FindCamera(requester, mode) is Camera camera && camera != null
            ? GetInstanceFromDirectChildren(camera.Transform, name) : null;
    }

    /// <summary>
    /// Takes the first match in child order; grandchildren are not searched.
    /// </summary>
    internal static SceneObject? GetInstanceFromDirectChildren(Transform parent, string name)
    {
        for (var i = 0; i < parent.ChildCount; i++)
            if (parent.GetChild(i).SceneObject is var child && child.Name == name)
                return child;
        return null;
    }

    /// <summary>
    /// Hands out the requester's own list, so that DestroyInstance can take entries from it. Other
    /// kinds of requester have none, and for them CreatedByThisCharacter finds nothing.
    /// </summary>
    private static List<SceneObject>? CreatedBy(Component requester) => requester switch
    {
        AnimationEventReceiver receiver => receiver.ComplexFxInstanceList,
        FxConstantEffect effect => effect.CurrentInstances,
        _ => null,
    };

    protected static void DestroyInstance(Component requester, SceneObject? instance)
    {
        if (instance == null)
            return;
        // Taken from the list first, so that the owner's later cleanup does not meet it again. An
        // instance that was found elsewhere is simply not in the list.
        CreatedBy(requester)?.Remove(instance);
        Destroy(instance);
    }
}

public sealed class ControlAnimatorInstanceInfo : ControlFxInstanceInfoBase
{
    public enum CommandType
    {
        PlayState,
        EnableTrigger,
        CancelTrigger,
    }

    public CommandType commandType { get; set; }
    public string commandTargetName { get; set; } = "";

    public override void ExecuteFrom(Component requester)
    {
        // The Animator has to sit on the copy's root object. The name is that of a state for
        // PlayState and of a trigger otherwise.
        if (string.IsNullOrWhiteSpace(commandTargetName) || GetInstance(requester)?.GetComponent<Animator>() is not Animator animator)
            return;
        if (commandType == CommandType.PlayState)
            animator.Play(commandTargetName);
        else if (commandType == CommandType.EnableTrigger)
            animator.SetTrigger(commandTargetName);
        else
            animator.ResetTrigger(commandTargetName);
    }
}

public sealed class DestroyFxInstanceInfo : ControlFxInstanceInfoBase
{
    public override void ExecuteFrom(Component requester) => DestroyInstance(requester, GetInstance(requester));
}

public sealed class ShaderAnimateFxInstanceInfo : ControlFxInstanceInfoBase
{
    public enum ActionType
    {
        None,
        DestroyInstance,
    }

    public ShaderBaseAnimationData[] shaderAnimations { get; set; } = [];
    public ActionType toDoAfterFinish { get; set; }

    public override void ExecuteFrom(Component requester)
    {
        // The routines run on the requester, so it must be a Behaviour, and they end when it stops
        // its routines.
        if (requester is not Behaviour owner || GetInstance(requester) is not SceneObject instance)
            return;
        Material[] materials = [.. instance.GetComponentsInChildren<Renderer>().Select(static renderer => renderer.OwnMaterial)];
        // Leaving here also skips the destruction, since that happens only when a last animation
        // reports its end.
        if (materials.Length == 0 || shaderAnimations.Length == 0)
            return;
        // The animations run side by side and share this count, which is complete before the first
        // one starts. With three of them it goes 2, 1, 0, and only the last to finish destroys the
        // instance.
        var left = shaderAnimations.Length;
        foreach (var animation in shaderAnimations)
            owner.StartRoutine(animation.CoPlay(materials, null, () =>
            {
                if (--left == 0 && toDoAfterFinish == ActionType.DestroyInstance)
                    DestroyInstance(requester, instance);
            }));
    }
}

/// <summary>Lasts while it is enabled, with everything that it has brought.</summary>
public sealed class FxConstantEffect : Behaviour
{
    public InstantiateFxInfoBase[] instantiateFxsOnEnable = [];
    public ControlFxInstanceInfoBase[] controlFxsOnFinishCmd = [];

    public List<SceneObject> CurrentInstances { get; } = [];

    protected override void OnEnable()
    {
        // Empty entries are passed over. What the character does not own is left out of the list,
        // and so outlives this behaviour's disabling.
        foreach (var info in instantiateFxsOnEnable)
            if (info?.InstantiateFrom(this) is SceneObject made && info.CharacterOwnsInstance)
                CurrentInstances.Add(made);
    }

    protected override void OnDisable()
    {
        foreach (var instance in CurrentInstances)
            Destroy(instance);
        CurrentInstances.Clear();
        // This also ends shader animations that control commands have started on this behaviour.
        StopAllRoutines();
    }

    public void AniEvt_FinishConstantEffect() => FinishConstantEffect();

    /// <summary>
    /// Runs the commands in array order and does not disable this behaviour; copies that no command
    /// destroys stay until OnDisable.
    /// </summary>
    public void FinishConstantEffect()
    {
        foreach (var command in controlFxsOnFinishCmd)
            command?.ExecuteFrom(this);
    }
}
