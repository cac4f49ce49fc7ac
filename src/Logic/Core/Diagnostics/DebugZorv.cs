/*
 * Gathers the diagnostic hooks for logging, assertions and drawing, plus a count of invalid data.
 * The hooks in Log, Assert and Draw have empty bodies and hang on one compilation symbol, so they
 * have no effect on the running program. Validate differs: its counter methods are ordinary code
 * that works in each build, and only its Log is conditional. BattleLog, another part of the same
 * class, uses the same symbol.
 */
using System.Diagnostics;

namespace Zorv.Core;

/// <summary>
/// Where a development build can listen in. Here there is no listener: calls of these operations are left out of the program, with
/// the arguments they name.
/// </summary>
public static partial class DebugZorv
{
    /// <summary>
    /// An attribute argument must be a constant, hence const. Nested classes can read it although
    /// it is private, so the one name governs all the hooks.
    /// </summary>
    private const string Listening = "DEBUG_ZORV";

    /// <summary>
    /// Inside DebugZorv the simple name Log means this class, not the Log to which
    /// EngineLogAppender sends its lines.
    /// </summary>
    public static class Log
    {
        [Conditional(Listening)] public static void Init() { }
        [Conditional(Listening)] public static void Debug(object? message, object? context = null) { }
        [Conditional(Listening)] public static void Info(object? message, object? context = null) { }
        [Conditional(Listening)] public static void Warning(object? message, object? context = null) { }
        [Conditional(Listening)] public static void Error(object? message, object? context = null) { }
        [Conditional(Listening)] public static void Exception(Exception error, object? context = null) { }
        [Conditional(Listening)] public static void ExceptionAll(Exception error) { }
        [Conditional(Listening)] public static void Trace(object? message, object? context = null) { }
        [Conditional(Listening)] public static void Fatal(object? message, object? context = null) { }
    }

    /// <summary>
    /// A condition in a call that is left out is not evaluated, so it must have no side effect that
    /// the program needs. These checks stop nothing: input that must be refused needs a real test
    /// and exception.
    /// </summary>
    public static class Assert
    {
        [Conditional(Listening)] public static void IsTrue(bool condition, string message = "") { }
        [Conditional(Listening)] public static void AreEqual<T>(T expected, T actual, string message = "") { }
        [Conditional(Listening)] public static void AreNotEqual<T>(T expected, T actual, string message = "") { }
        [Conditional(Listening)] public static void IsNotNull(object? value, string message = "") { }
        [Conditional(Listening)] public static void False(string message = "") { }
    }

    public static class Draw
    {
        public enum DrawType
        {
            Debug,
            Gizmo,
        }

        [Conditional(Listening)] public static void DrawLine(Vec3 from, Vec3 to, Color color) { }
        [Conditional(Listening)] public static void DrawRay(Vec3 pos, Vec3 direction, Color color) { }
        [Conditional(Listening)] public static void DrawShape(Shape shape, Color color, DrawType drawType) { }
        [Conditional(Listening)] public static void DrawCircle(Circle circle, Color color, DrawType drawType) { }
        [Conditional(Listening)] public static void DrawOBB(OBB obb, Color color, DrawType drawType) { }
        [Conditional(Listening)] public static void DrawDonut(Donut donut, Color color, DrawType drawType) { }
        [Conditional(Listening)] public static void DrawFan(Fan fan, Color color, DrawType drawType) { }
        [Conditional(Listening)] public static void DrawArrow(Vec3 pos, Vec3 direction, float arrowHeadLength, float arrowHeadAngle) { }
        [Conditional(Listening)]
        public static void DrawArrow(Vec3 pos, Vec3 direction, Color color, float arrowHeadLength,
            float arrowHeadAngle)
        { }
        [Conditional(Listening)] public static void DrawBody2D(Body2D body, Color color) { }
    }

    public static class Validate
    {
        /// <summary>
        /// One count for the whole process. It runs on from one validation to the next until
        /// ClearInvalidDataCount is called, so clear it before a pass and read it afterwards.
        /// </summary>
        private static int invalidDataCount;

        public static void IncreaseInvalidDataCount() => invalidDataCount++;

        public static void ClearInvalidDataCount() => invalidDataCount = 0;

        public static int GetInvalidDataCount() => invalidDataCount;

        [Conditional(Listening)] public static void Log(string messageFormat, params object?[] args) { }
    }
}
