using System.Numerics;

namespace Zorv.Minigames;

/// <summary>How a chart is shown: where everybody stands, which ones walk, and how exact a hit must be.</summary>
public sealed class MinigameRhythmPreset : DataAsset
{
    public Vector3 CameraPosition { get; set; }
    public Quaternion CameraRotation { get; set; } = Quaternion.Identity;
    public Vector3 PlayerCharacterPosition { get; set; }

    /// <summary>Notes keep to its x and y, and are due at its z.</summary>
    public Vector3 TargetGuidePosition { get; set; }
    public string SpawnPlayerName { get; set; } = "";

    /// <summary>Seconds on either side.</summary>
    public float JudgeValuesCritical { get; set; } = 0.0584f;
    public float JudgeValuesAttack { get; set; } = 0.175f;

    /// <summary>By how much the marks lie above their figures' feet, in interface units.</summary>
    public float UINoteOffset { get; set; }

    /// <summary>By colour set.</summary>
    public List<NoteObjectSetting> NoteObjectSettings { get; set; } = [];
    public string ReplaceResourcePrefabName { get; set; } = "";
}

public sealed class NoteObjectSetting
{
    public string UINoteType { get; set; } = "";
    public string NoteObjectLeft { get; set; } = "";
    public string NoteObjectRight { get; set; } = "";
    public string NoteObjectBoth { get; set; } = "";
}

/// <summary>What a stage shows when something is hit, and what belongs to its looks on the screen.</summary>
public sealed class MinigameReplaceResources : Behaviour
{
    [Bind] public ParticleEffect SweeperParticleLeft = null!;
    [Bind] public ParticleEffect SweeperParticleRight = null!;
    [Bind] public ParticleEffect SweeperParticleBoth = null!;

    /// <summary>Without it the lanes keep their own.</summary>
    [Bind(Optional = true)] public ParticleEffect? SweeperParticleFever;
    [Bind] public UIMinigameRhythmBattleHpBar HpBar = null!;
    [Bind] public ParticleEffect FeverScreenEffect = null!;
    [Bind] public ParticleEffect FeverScreenEffectFadeOut = null!;
}

/// <summary>Holds a preset's values while a stage is built; what was tried there goes back into the preset.</summary>
public sealed class MinigameRhythmPresetDataSetting : Behaviour
{
    public string SpawnPlayerName = "";
    public float JudgeValuesCritical, JudgeValuesAttack, UINoteOffset;
    public List<NoteObjectSetting> NoteObjectSettings = [];
    public string ReplaceResourcePrefabName = "";

    public void SetPresetData(MinigameRhythmPreset preset)
    {
        SpawnPlayerName = preset.SpawnPlayerName;
        JudgeValuesCritical = preset.JudgeValuesCritical;
        JudgeValuesAttack = preset.JudgeValuesAttack;
        UINoteOffset = preset.UINoteOffset;
        NoteObjectSettings = preset.NoteObjectSettings;
        ReplaceResourcePrefabName = preset.ReplaceResourcePrefabName;
    }

    public void SavePresetData(MinigameRhythmPreset preset)
    {
        preset.SpawnPlayerName = SpawnPlayerName;
        preset.JudgeValuesCritical = JudgeValuesCritical;
        preset.JudgeValuesAttack = JudgeValuesAttack;
        preset.UINoteOffset = UINoteOffset;
        preset.NoteObjectSettings = NoteObjectSettings;
        preset.ReplaceResourcePrefabName = ReplaceResourcePrefabName;
    }
}
