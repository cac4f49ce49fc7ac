using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>An enemy on a conquest's map: the figure of the battles, without its fighting parts.</summary>
public sealed class ConquestUnitVisual : Behaviour
{
    private const string Idle = "Base Layer.Normal.Idle", Appearing = "ConquestCharacterAppearShaderAnimation";

    public ConquestUnit Data { get; set; } = null!;

    /// <summary>Leaders have one.</summary>
    public ConquestBossShieldFx? BossShieldFx { get; private set; }

    public static ConquestUnitVisual SetConquestUnit(CharacterVisual character) => character.TurnIntoPiece().AddComponent<ConquestUnitVisual>();

    protected override void OnEnable() => PlayIdle();

    public void PlayIdle() => GetComponent<Animator>()?.Play(Idle);

    /// <summary>Moves once, as its row names it, and stands as before.</summary>
    public void PlayDynamicAnimation()
    {
        var name = Data.ConquestUnitExcel.PointAnimation ?? "";
        if (GetComponent<Animator>()?.Controller is AnimatorController controller
            && DataManager.Need<Zorv.Data.AnimatorData>() is var states
            && Zorv.Data.AnimatorData.GetStateData(states.GetData(controller.Name), name[(name.LastIndexOf('.') + 1)..]) is AniStateData state)
            StartRoutine(CoMove(name, state.Length));
    }

    private IEnumerator CoMove(string name, float seconds)
    {
        GetComponent<Animator>()?.Play(name);
        yield return new WaitSeconds(seconds);
        PlayIdle();
    }

    public void AddShield(Template shield)
    {
        BossShieldFx = shield.Create(Transform).GetComponent<ConquestBossShieldFx>();
        if (BossShieldFx != null)
            BossShieldFx.Transform.LocalScale = new Vector3(Data.ConquestUnitExcel.ShieldEffectScale);
    }

    public void SetBossShieldFx(bool isOn)
    {
        if (BossShieldFx != null)
            BossShieldFx.bossShieldFx.SetActive(isOn);
    }

    /// <summary>Figures of a kind share their materials, so this one fades in copies of its own.</summary>
    public IEnumerator CoPlayShowAni()
    {
        if (!SceneObject.ActiveInHierarchy || ResourceService.Load<ShaderBaseAnimationData>(Appearing) is not ShaderBaseAnimationData fading)
            yield break;
        Material?[] looks = [.. SceneObject.GetComponentsInChildren<MeshRenderer>().Select(static renderer => renderer.OwnMaterial)];
        yield return StartRoutine(fading.CoPlay(looks));
    }
}

/// <summary>Around a leader that can't be fought yet.</summary>
public sealed class ConquestBossShieldFx : Behaviour
{
    public const string Address = "Conquest/etc/bossshieldfx_01";

    [Bind] public SceneObject bossShieldFx = null!;
    [Bind] public ParticleEffect bossShieldBreakFx = null!;

    public float DelayBeforeShieldBreakFx { get; set; } = 0.5f;
}
