from pkg_resources import resource_filename


class PerthImplicitWatermarker:
    def __init__(self):
        open(resource_filename(__name__, "model.txt")).close()
