namespace Zorv.MinigameShooting;

/// <summary>What a fighter of the section shooter is heard doing. Only the player's own student speaks.</summary>
public sealed class MGSAudioController : EntityAudioController
{
    /// <summary>Reported with each shot, beside the names of the animator's states.</summary>
    public const string Shot = "AniEvtShot";

    private Character? character;

    /// <summary>The tables fill while the street is loaded; until then it is silent.</summary>
    public override void Initialize()
    {
        character = GetComponent<Character>();
        if (character == null || GetComponentInChildren<Animator>()?.Controller is not AnimatorController controller)
            return;
        var states = StateSounds.OfShooter(controller.Name);
        Run(AudioService.CreateAnimatorAudioTable(states, table => AnimatorStateAudioTable = table));
        Run(AudioService.CreateAnimatorVoiceTable(states, table => AnimatorStateVoiceTable = table));
    }

    /// <summary>The character has begun it already.</summary>
    protected override void OnStart()
    {
    }

    public override bool IsPlayerCharacter() => character is { IsPlayer: true };
}
