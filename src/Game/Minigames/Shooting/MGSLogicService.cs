/*
 * Works out the rules of a run without state of its own: random draws, projectile pool and section
 * index come from the current MGSManager. Skills take their shots from the pool, or hit at once
 * whoever stands in the area. Line checks flatten the way between both ends and then ask the
 * physics. For an offer, MGSManager passes the upgrades that are taken to the full, and
 * PickRandomGeas filters the rows and draws from the rest by weight.
 */
using System.Numerics;
using GeasType = Zorv.Tables.Geas;

namespace Zorv.MinigameShooting;

/// <summary>The shooter's rules: damage, lines of fire, skills, and the offer of upgrades.</summary>
public static class MGSLogicService
{
    /// <summary>Lines of fire run low over the ground, whatever the heights of their ends.</summary>
    private const float LineHeight = 0.1f;

    private const string EffectFolder = "Effect/";

    /// <summary>Behind the student's name, under which her voices lie.</summary>
    private const string FigureEnd = "_Shooting";

    private static MGSManager Run => MGSManager.Instance;

    /// <summary>
    /// Defence comes off before the critical factor: attack 120 against 20 leaves 100, and
    /// criDamageRate 15000 makes 150 of it. The rate is the whole factor, not a bonus. Defence
    /// above attack gives 0, critical or not.
    /// </summary>
    public static (bool IsCritical, long Damage) CalcDamage(long attackPower, BasisPoint criRate, BasisPoint criDamageRate, long defensePower)
    {
        var damage = Math.Max(attackPower - defensePower, 0);
        return ProbabilityService.IsSuccess(Run.Random, criRate) ? (true, damage * criDamageRate) : (false, damage);
    }

    // Lines of fire.

    public static bool IsBlocked(Vector3 start, Vector3 end, int layerMask) => IsBlocked(start, end, layerMask, out _);

    public static bool IsBlocked(Vector3 start, Vector3 end, int layerMask, out RayHit hit)
    {
        // Set first, as no ray is cast when both ends share one spot on the ground; that counts as
        // not blocked.
        hit = default;
        var way = (end - start) with { Y = 0 };
        var direction = Flat.Direction(way);
        return direction != default && Physics.Raycast(new Ray(start with { Y = LineHeight }, direction), out hit, way.Length(), layerMask);
    }

    public static bool IsBlocked(Vector3 start, Vector3 end, float thickness, int layerMask) =>
        IsBlocked(start, end, thickness, layerMask, null, out _);

    /// <summary>The nearest body that `counts`, or of all.</summary>
    public static bool IsBlocked(Vector3 start, Vector3 end, float thickness, int layerMask, Func<Collider, bool>? counts, out RayHit hit)
    {
        hit = default;
        var way = (end - start) with { Y = 0 };
        var direction = Flat.Direction(way);
        // Half sizes: thickness 1 reaches 0.5 to each side, and 0.1 around height 0.1 covers 0 to
        // 0.2. The sweep itself covers the length, so the box needs no depth.
        return direction != default && Physics.BoxCast(start with { Y = LineHeight }, new Vector3(thickness / 2, LineHeight, 0),
            Flat.Facing(direction), direction, out hit, way.Length(), layerMask, counts: counts);
    }

    // Skills, one shot each.

    public static void ProjectileSkill(Character character, ProjectileSkillData data, Vector3 dir)
    {
        // The order decides: with both flags set and no mixed prefab the reflecting one is taken,
        // then the piercing one, then Prefab.
        var body = (data.Reflect, data.Pierce) switch
        {
            (true, true) when data.MixProjectilePrefab != "" => data.MixProjectilePrefab,
            (true, _) when data.ReflectProjectilePrefab != "" => data.ReflectProjectilePrefab,
            (_, true) when data.PierceProjectilePrefab != "" => data.PierceProjectilePrefab,
            _ => data.Prefab,
        };
        var (rotation, muzzle) = (character.Transform.Rotation, character.ShotPosition);
        foreach (var shot in data.ProjectileData)
        {
            var projectile = Run.ProjectilePool.GetObejct<Projectile>(body);
            // The offset turns with the fighter's body, the flight with dir and the shot's own
            // Angle.
            projectile.Transform.Position = muzzle + Vector3.Transform(shot.OffsetPos, rotation);
            projectile.Initialize(Run.CurSectionIndex, body, character, data, Flat.Turn(Flat.Direction(dir), shot.Angle));
        }
    }

    public static void InstantlySkill(Character attacker, InstantlySkillData data, Vector3 dir)
    {
        // Without a RangeArea nobody is hit. The attacker's own side is left out, and the attacker
        // with it.
        foreach (var character in data.RangeArea?.GetContainsCharacters(attacker.Transform.Position, dir) ?? [])
            if (character.IsPlayer != attacker.IsPlayer)
                character.Hit(attacker.Stat.AttackPower.Current, attacker.Stat, data, null);
    }

    public static void ProjectileTargetSkill(Character character, ProjectileTargetSkillData data)
    {
        if (character.Target is Character target && target != null)
            Run.ProjectilePool.GetObejct<ProjectileTarget>(data.Prefab)
                .Initialize(Run.CurSectionIndex, data.Prefab, character, data, target.Transform.Position);
    }

    // Upgrades.

    /// <summary>Different ones, by their weight. Those that are taken as often as can be (`hasGeas`) open those that need them.</summary>
    public static MiniGameShootingGeasExcel[] PickRandomGeas(int count, List<long> hasGeas)
    {
        // A NeedGeasId below 1 asks for nothing. An upgrade taken once of three times isn't in
        // hasGeas: it can be offered again, and opens nothing yet.
        var left = MiniGameShootingData.Load().GetGeasExcelEnumerable().Where(row => !hasGeas.Contains(row.UniqueId)
            && (row.NeedGeasId < 1 || hasGeas.Contains(row.NeedGeasId))).ToList();
        var offer = new List<MiniGameShootingGeasExcel>();
        // Ends early when no weight is left, so the offer can be shorter than count, or empty;
        // OfferGeas then opens the exits without a choice.
        while (offer.Count < count && PickRandomGeas(left) is { IsEmpty: false } row)
        {
            left.RemoveAll(other => other.UniqueId == row.UniqueId);
            offer.Add(row);
        }
        return [.. offer];
    }

    /// <summary>An empty row when none has any weight.</summary>
    public static MiniGameShootingGeasExcel PickRandomGeas(IReadOnlyCollection<MiniGameShootingGeasExcel> datas)
    {
        var total = (int)datas.Sum(static row => row.Probability);
        if (total <= 0)
            return default;
        var drawn = Run.Random.Next(0, total);
        // With weights 30, 50, 20 and a drawn 45: 45 - 30 = 15, then 15 - 50 = -35, so the second
        // row is taken. The test changes drawn, so the rows must be tested once each and in order.
        return datas.First(row => (drawn -= (int)row.Probability) < 0);
    }

    /// <summary>Others change the shots.</summary>
    public static bool IsEffectGeas(GeasType geasType) => geasType is >= GeasType.Burn and <= GeasType.Heal;

    // What is seen and heard.

    public static void PlayEffect(string address, Vector3 position, Vector3 forward)
    {
        if (address != "")
            ParticleManager.Instance.PlayEffect(address.Replace(EffectFolder, "", StringComparison.OrdinalIgnoreCase), position, forward, null);
    }

    public static void PlayVoice(VoiceEvent ev, long characterId)
    {
        // Rate counts in ten thousandths: 2500 speaks one time in four. System.Random.Shared
        // leaves the run's own draws undisturbed.
        if (DataManager.Get<AudioData>()?.GetVoiceCommon(ev, out var row) != true || System.Random.Shared.Next(10000) >= row.Rate
            || !MiniGameShootingData.Load().TryGetCharacterExcel(characterId, out var character))
            return;
        AudioService.CreateCommonVoicePlayInfo(ev, character.ModelPrefabName.Replace(FigureEnd, "", StringComparison.Ordinal), static voice =>
        {
            if (voice?.SoundClip != null)
                SoundManager.Instance.PlayVoice(voice.SoundClip);
        });
    }

    public static void StopVoice() => SoundManager.Instance.StopVoice();
}
