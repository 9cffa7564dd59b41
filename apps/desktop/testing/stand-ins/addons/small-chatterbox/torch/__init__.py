class cuda:
    is_available = staticmethod(lambda: False)


def manual_seed(seed):
    pass
