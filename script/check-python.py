"""Says which of the given Python files use a name that nothing gives them. A file that Python cannot read fails."""
import builtins
import dis
import sys
from types import CodeType


def parts_of(code):
    yield code
    for part in code.co_consts:
        if isinstance(part, CodeType):
            yield from parts_of(part)


def names(code, *operations):
    steps = (step for part in parts_of(code) for step in dis.get_instructions(part))
    return {step.argval for step in steps if step.opname in operations}


for path in sys.argv[1:]:
    with open(path, encoding="utf-8") as file:
        program = compile(file.read(), path, "exec")
    known = names(program, "STORE_NAME", "STORE_GLOBAL").union(dir(builtins))
    for name in sorted(names(program, "LOAD_NAME", "LOAD_GLOBAL") - known):
        # Python itself gives a module names like __file__.
        if not name.startswith("__"):
            print(f"{path}: {name} is not defined.")
