/*
 * Names the points at which battle code can report its calculations, from random draws and cover
 * to the stages of a damage or heal. The reporting operations have empty bodies and are
 * conditional on the symbol in DebugZorv.Listening, so they neither store text nor change the
 * battle. GetExtraStatDebugString is the exception: it is an ordinary method that computes and
 * returns a value. An entry is meant to be opened with BeginWrite, filled by the Append operations
 * and closed with EndWrite, but nothing here enforces that order.
 */
using System.Diagnostics;

namespace Zorv.Core;

public static partial class DebugZorv
{
    /// <summary>
    /// A trace of what a battle computes: one entry from `BeginWrite` to `EndWrite`, or single lines. Each operation takes the objects of
    /// its step.
    /// </summary>
    public static class BattleLog
    {
        /// <summary>The hit points that a damage, a heal or a cap counts on.</summary>
        public static string GetExtraStatDebugString(ExtraStatType statType, BattleEntity invoker, BattleEntity target) =>
            DamageCalculator.GetExtraStat(statType, invoker, target).ToString(System.Globalization.CultureInfo.InvariantCulture);

        /// <summary>
        /// The compiler decides at the calling code whether the symbol is defined. Without it the
        /// call goes, and text built for it, such as an interpolated string, is never put together.
        /// An argument must therefore not do work that the battle depends on, above all not a
        /// random draw.
        /// </summary>
        [Conditional(Listening)] public static void Log(string text) { }
        /// <summary>
        /// Conditional methods have to return void, and a delegate cannot be made from one. Keep
        /// both in mind before passing these operations around or giving them a result.
        /// </summary>
        [Conditional(Listening)] public static void Log(string text, Color color) { }
        [Conditional(Listening)] public static void LogWarning(string text) { }
        [Conditional(Listening)] public static void LogError(string text) { }
        [Conditional(Listening)] public static void DrawLine() { }
        /// <summary>
        /// The loose parameter list accepts the objects of a step in whatever number and type, so
        /// the compiler does not check their order or meaning. Where a call is compiled in, it
        /// allocates an array and boxes numbers; where it is left out, that cost goes too.
        /// </summary>
        [Conditional(Listening)] public static void LogCoverResult(params object?[] step) { }
        [Conditional(Listening)] public static void LogPseudoRandom(params object?[] step) { }
        [Conditional(Listening)] public static void LogAbilityApplyResult(params object?[] step) { }
        [Conditional(Listening)] public static void LogStatChangeCurrentEffect(params object?[] step) { }
        [Conditional(Listening)] public static void LogStatChangeResultEffect(params object?[] step) { }
        [Conditional(Listening)] public static void LogLogicEffectDurationChanged(params object?[] step) { }
        /// <summary>
        /// T appears in no parameter and cannot be inferred, so callers have to name it even though
        /// the body doesn't use it.
        /// </summary>
        [Conditional(Listening)] public static void LogLogicEffectDurationNotChanged<T>(params object?[] step) { }
        /// <summary>
        /// Unlike the operations with a loose list, this one has typed parameters. The compiler
        /// still checks the arguments of a call that it leaves out, so changing this signature can
        /// break callers in a build without the symbol.
        /// </summary>
        [Conditional(Listening)]
        public static void WriteFullSnapshot(BattleSummary battleSummary, int currentFrame,
            Character character)
        { }
        [Conditional(Listening)] public static void DumpFullSnapshot(params object?[] step) { }

        /// <summary>
        /// BeginWrite and EndWrite carry no token that ties an entry together. A calculation that
        /// returns early between them has to call EndWrite on that path as well if its entry is to
        /// be closed.
        /// </summary>
        [Conditional(Listening)] public static void BeginWrite() { }
        [Conditional(Listening)] public static void AppendDamageInvokerAndTarget(params object?[] step) { }
        [Conditional(Listening)] public static void AppendShieldEffect(params object?[] step) { }
        [Conditional(Listening)] public static void AppendTransferredDamage(params object?[] step) { }
        [Conditional(Listening)] public static void AppendImmune(params object?[] step) { }
        [Conditional(Listening)] public static void AppendHitRate(params object?[] step) { }
        [Conditional(Listening)] public static void AppendCannotEvade(params object?[] step) { }
        [Conditional(Listening)] public static void AppendEvade(params object?[] step) { }
        [Conditional(Listening)] public static void AppendAfterExtraStatDamage(params object?[] step) { }
        [Conditional(Listening)] public static void AppendAfterDamagePower(params object?[] step) { }
        [Conditional(Listening)] public static void AppendAfterStabilityDamage(params object?[] step) { }
        [Conditional(Listening)] public static void AppendResultDamage(params object?[] step) { }
        [Conditional(Listening)] public static void AppendBulletArmorFactor(params object?[] step) { }
        [Conditional(Listening)] public static void AppendFactors(params object?[] step) { }
        [Conditional(Listening)] public static void AppendExtraStatBonusDamage(params object?[] step) { }
        [Conditional(Listening)] public static void AppendAddFixedAmountDamage(params object?[] step) { }
        [Conditional(Listening)] public static void AppendDamageModifiers(params object?[] step) { }
        [Conditional(Listening)] public static void AppendPeriodMultiplier(params object?[] step) { }
        [Conditional(Listening)] public static void AppendCriticalChance(params object?[] step) { }
        [Conditional(Listening)] public static void AppendCriticalDamageMultiplier(params object?[] step) { }
        /// <summary>
        /// The check that this reports has to be made before the call, with its outcome passed in.
        /// Made inside the argument list, it would disappear together with the call.
        /// </summary>
        [Conditional(Listening)] public static void AppendCriticalCheck(params object?[] step) { }
        [Conditional(Listening)] public static void AppendDamageRedutionRate(params object?[] step) { }
        [Conditional(Listening)] public static void AppendReductedDamage(params object?[] step) { }
        [Conditional(Listening)] public static void AppendDistributionDamage(params object?[] step) { }
        [Conditional(Listening)] public static void AppendHealEffect(params object?[] step) { }
        [Conditional(Listening)] public static void AppendConfrontationGauge(params object?[] step) { }
        [Conditional(Listening)] public static void AppendConfrontationGaugeRecoverEffect(params object?[] step) { }
        [Conditional(Listening)] public static void AppendShieldHealEffect(params object?[] step) { }
        [Conditional(Listening)] public static void AppendDecideApplyCrowdControl(params object?[] step) { }
        [Conditional(Listening)] public static void AppendAccumuationAmountChanged(params object?[] step) { }
        [Conditional(Listening)] public static void AppendAccumuationExpired(params object?[] step) { }
        [Conditional(Listening)] public static void AppendAccumuationLogicEffectOccurred(params object?[] step) { }
        /// <summary>
        /// Takes values already drawn. A draw made only for the trace would shift the later draws
        /// of the same random service, and with them the battle.
        /// </summary>
        [Conditional(Listening)] public static void AppendPseudoRandom(params object?[] step) { }
        [Conditional(Listening)] public static void AppendHealConvertDamage(params object?[] step) { }
        [Conditional(Listening)] public static void EndWrite() { }
    }
}
