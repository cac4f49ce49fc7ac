/*
 * Shows that the test project starts, on .NET 10 or later.
 */
namespace Zorv.Game.Tests;

public class SmokeTests
{
    [Fact]
    public void Runs() => Assert.True(Environment.Version.Major >= 10);
}
